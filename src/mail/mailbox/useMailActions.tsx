/*
 * Turns the selection into the list of actions that a table can offer for it. The manager decides
 * which are possible and carries out assigning, ignoring, resetting and deleting; this hook adds
 * titles, icons and the dialogs that come first. Deleting waits for a confirmation, and filing
 * under a ticket runs from within its own dialog. While the server works on one of the selected
 * mails, the whole set is disabled.
 */
import { Ban, MailCheck, MailX, Ticket, Undo2 } from 'lucide-react'
import { notify } from '../../core/notify.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { DeleteIcon } from '../../ui/look/icons.tsx'
import { WorkingIcon } from '../../ui/waiting/Spinner.tsx'
import { withoutName } from '../form/storedRecipients.ts'
import { BlockSenderPopover } from './BlockSenderPopover.tsx'
import { CreateTicketDialog } from './CreateTicketDialog.tsx'
import type { MailboxContent } from './mailboxContent.ts'
import type { MailboxContentManager } from './manager.tsx'

/** The actions on the selected mails. */
export function useMailActions(manager: MailboxContentManager, mails: readonly MailboxContent[]): CustomAction[] {
  const t = useT()
  const { open, close } = useDialogs()
  const confirmDelete = useConfirmDelete()
  // Undefined for an empty selection. The handlers that use `mail!` depend on their actions being
  // offered for exactly one mail.
  const [mail] = mails

  const remove = async () => {
    const isSure = await confirmDelete({
      title: t('ASSIGN_INCOMING_EMAILS.DELETE_ALERT.TITLE'),
      description: t('ASSIGN_INCOMING_EMAILS.DELETE_ALERT.DESCRIPTION'),
    })
    if (isSure) await manager.remove(mails)
  }
  const assignToTicket = () => {
    // Belongs to this one opened dialog. It is read only when filing fails, by which time the user
    // may have closed the dialog.
    let isClosed = false
    const { id } = open(CreateTicketDialog, {
      mail: mail!,
      choice: manager.choiceOf(mail!),
      onAssign: async (ticketId) => {
        try {
          await manager.assignToTicket(mail!, ticketId)
        } catch (error) {
          // The dialog shows the error itself, unless the user has closed it.
          if (isClosed) notify({ text: t('ASSIGN_INCOMING_EMAILS.CREATE_TICKET_ERROR'), variant: 'error' })
          // Thrown again so that the dialog, if still open, learns of the failure too.
          throw error
        }
      },
      onClose: () => {
        isClosed = true
        close(id)
      },
    })
  }
  const block: CustomAction['onClick'] = ({ currentTarget }) => {
    const { id } = open(BlockSenderPopover, {
      anchorEl: currentTarget,
      address: withoutName(mail!.from ?? ''),
      onClose: () => close(id),
    })
  }

  const { canAssign, canIgnore, canAssignToTicket, canReset, canDelete, assign, ignore, reset } = manager
  // Yields the manager's name for the action under way, which is compared with the keys below. The
  // keys must therefore match those names: `reset` is listed as "undo" because the manager runs it
  // under that name.
  const running = manager.actionOn(mails)
  const everywhere = undefined
  const onDesk: CustomAction['sections'] = ['toolbar']
  const actions: [
    isPossible: boolean,
    key: string,
    title: TextKey,
    Icon: CustomAction['IconComponent'],
    onClick: CustomAction['onClick'],
    sections: CustomAction['sections'],
  ][] = [
    [canAssign(mails), 'assign', 'ASSIGN_INCOMING_EMAILS.ASSIGN', MailCheck, () => void assign(mails), everywhere],
    [canIgnore(mails), 'ignore', 'ASSIGN_INCOMING_EMAILS.IGNORE', MailX, () => void ignore(mails), everywhere],
    [canReset(mails), 'undo', 'LIST.MAILBOXCONTENT.ACTION.UNDO', Undo2, () => void reset(mails), everywhere],
    [canDelete(mails), 'delete', 'ASSIGN_INCOMING_EMAILS.DELETE', DeleteIcon, () => void remove(), onDesk],
    [!!mail?.from && mails.length === 1, 'block-sender', 'ASSIGN_INCOMING_EMAILS.BLOCK_SENDER', Ban, block, onDesk],
    // Last, so that the others keep their places for a mail without a known sender.
    [canAssignToTicket(mails), 'ticket', 'ASSIGN_INCOMING_EMAILS.TICKET', Ticket, assignToTicket, everywhere],
  ]
  // Impossible actions are dropped, not greyed out. One mail with NOT_YET_ASSIGNED and one with
  // ITEM_IGNORED leave only "delete": assigning and ignoring need all mails new, resetting needs
  // all ignored, and the last two need a single mail.
  return actions.flatMap(([isPossible, actionKey, key, IconComponent, onClick, sections]) => {
    const action: CustomAction = {
      actionKey,
      title: t(key),
      IconComponent: running === actionKey ? WorkingIcon : IconComponent,
      mode: 'someSelected',
      disabled: !!running,
      onClick,
      sections,
      strong: actionKey === 'assign',
    }
    return isPossible ? [action] : []
  })
}
