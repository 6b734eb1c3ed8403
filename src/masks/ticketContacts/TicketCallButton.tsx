import type { AnyRecord } from '../../data/request.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { TicketContacts } from './TicketContacts.tsx'

/** Calls whoever has to do with a ticket. */
export function TicketCallButton({ ticket, size }: { ticket: AnyRecord; size?: 'large' }) {
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <>
      <ActionIconButton action="call" size={size} onClick={(event) => handleClick(event)} />
      {popover.open && <TicketContacts {...popover} ticket={ticket} />}
    </>
  )
}
