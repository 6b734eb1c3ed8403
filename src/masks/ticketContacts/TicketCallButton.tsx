import type { AnyRecord } from '../../data/request.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { TicketContacts } from './TicketContacts.tsx'

/** Offers to call the people involved in a ticket. */
export function TicketCallButton({ ticket, size }: { ticket: AnyRecord; size?: 'large' }) {
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <>
      <ActionIconButton action="call" size={size} onClick={(event) => handleClick(event)} />
      {popover.open && <TicketContacts {...popover} ticket={ticket} />}
    </>
  )
}
