import { Phone } from 'lucide-react'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { TicketContacts } from './TicketContacts.tsx'

/** Calls whoever has to do with a ticket. */
export function TicketCallButton({ ticket, size }: { ticket: AnyRecord; size?: 'large' }) {
  const t = useT()
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <>
      <IconButtonWithTooltip
        size={size}
        icon={<Phone size={20} strokeWidth={size && 1.75} aria-hidden />}
        tooltip={t('FILE_CONTACTS.CALL')}
        onClick={(event) => handleClick(event)}
      />
      {popover.open && <TicketContacts {...popover} ticket={ticket} />}
    </>
  )
}
