/*
 * Shows the linked mailboxes and their folder trees as navigation, either directly or in a drawer.
 * The mailboxes, the open folder and the handler for a click come from one context, so a click on
 * a folder only reports the ids of mailbox and folder upwards and the new selection comes back
 * through the context. The phone variant provides that context again with its own handler, which
 * lets it reuse the same sidebar unchanged. Unlinking from the context menu and from the settings
 * runs through one hook that asks for confirmation first.
 */
import { Folder, Inbox, type LucideIcon, Menu, Send, Trash2, TriangleAlert } from 'lucide-react'
import { createContext, use, useMemo, useState } from 'react'
import { useDeleteAndTell } from '../../data/deleting.ts'
import type { Mailbox } from '../../data/mailboxFolders.ts'
import { useT } from '../../i18n/texts.ts'
import { InPageHead } from '../../tables/view/pageHead.tsx'
import { namedAction } from '../../ui/buttons/actions.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ContextMenu } from '../../ui/layers/ContextMenu.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import { AddIcon, ChevronDownIcon, SettingsIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { FolderTree } from './FolderTree.tsx'
import css from './folders.module.css'
import { buildFolderTree, type SelectedMailboxFolder } from './folders.ts'
import { LinkMailboxDialog } from './LinkMailboxDialog.tsx'
import { MailboxSettings } from './MailboxSettings.tsx'

interface Mailboxes {
  mailboxes: readonly Mailbox[]
  /** Whether the mailboxes are still unknown. */
  pending: boolean
  /** The open folder. */
  selected: SelectedMailboxFolder | null
  onSelect: (folder: SelectedMailboxFolder) => void
}
/**
 * Without a provider, the sidebar shows no mailboxes and ignores selections instead of failing.
 */
export const MailboxesContext = createContext<Mailboxes>({
  mailboxes: [],
  pending: false,
  selected: null,
  onSelect: () => {},
})

/** The linked mailboxes with their folders. */
export function MailboxSidebar() {
  const t = useT()
  const { mailboxes, pending } = use(MailboxesContext)
  const [isLinking, setLinking] = useState(false)
  // This return has to stay below useState, because React needs the same state hooks in the same
  // order on each render. It also keeps a list that is still unknown from looking like one without
  // mailboxes.
  if (pending) return <ComingPart />
  return (
    <nav className={css.sidebar} aria-label={t('ASSIGN_INCOMING_EMAILS.MOBILE_SIDEBAR_TITLE')}>
      {mailboxes.map((mailbox) => (
        <MailboxTreeItem key={mailbox.id} mailbox={mailbox} />
      ))}
      <BaseActionButton
        className={css.link}
        icon={<AddIcon size={20} />}
        title={t('ASSIGN_INCOMING_EMAILS.LINK_MAILBOX')}
        onClick={() => setLinking(true)}
      />
      <LinkMailboxDialog open={isLinking} onClose={() => setLinking(false)} />
    </nav>
  )
}

/**
 * One mailbox with a header and its folders. If the mailbox has a load error, the header has
 * neither the toggle nor the settings button, but the context menu around it still allows
 * unlinking.
 */
function MailboxTreeItem({ mailbox }: { mailbox: Mailbox }) {
  const t = useT()
  const { selected, onSelect } = use(MailboxesContext)
  const [isOpen, setOpen] = useState(true)
  const remove = useRemoveMailbox()
  const openOverlay = useOpenOverlay()
  // Only visible folders go into buildFolderTree, which leaves out a folder whose parent is
  // missing. A hidden folder therefore takes everything below it out of the sidebar, even a child
  // that is itself visible.
  const { id, mailboxPrimaryAddress: address, loadErrorType, folder: folders } = mailbox
  const showSettings = () => {
    // The view uses close before this call has returned it. That works because onDelete runs only
    // after a later click. The settings stay open if the user cancels or nothing was unlinked,
    // since remove then resolves to false.
    const { close } = openOverlay({
      title: t('COMMON.MAILBOX'),
      subTitle: address,
      width: 'settings',
      view: (
        <MailboxSettings mailbox={mailbox} onDelete={() => void remove(mailbox).then((isGone) => isGone && close())} />
      ),
    })
  }
  return (
    <section>
      <ContextMenu
        content={<ActionMenuItem action={namedAction('remove', { onClick: () => void remove(mailbox) }, t)} />}
      >
        <header className={css.mailbox}>
          {loadErrorType ? (
            <LinkedMailboxErrorItem mailbox={mailbox} />
          ) : (
            <>
              <button
                type="button"
                className={css.address}
                aria-expanded={isOpen}
                title={address}
                onClick={() => setOpen(!isOpen)}
              >
                <ChevronDownIcon size={16} />
                <span className={css.name}>{address}</span>
              </button>
              <IconButtonWithTooltip
                quiet
                icon={<SettingsIcon size={16} />}
                tooltip={t('COMMON.SETTINGS')}
                onClick={showSettings}
              />
            </>
          )}
        </header>
      </ContextMenu>
      {isOpen && folders && (
        <FolderTree nodes={buildFolderTree(folders.filter(({ isVisible }) => isVisible))}>
          {(folder) => {
            // A folder type without an entry in icons, such as DRAFTS, gets the plain folder icon.
            const Icon = icons[folder.folderType] ?? Folder
            // Both ids must match, so a folder with the same id in another mailbox is not marked
            // as open.
            const isSelected = selected?.mailbox === id && selected?.folder === folder.id
            return (
              <button
                type="button"
                className={css.folder}
                aria-current={isSelected || undefined}
                title={folder.name}
                onClick={() => onSelect({ mailbox: id, folder: folder.id })}
              >
                <Icon size={16} aria-hidden />
                <span className={css.name}>{folder.name}</span>
                {folder.unreadItemsCount > 0 && <span className={text.fine}>{folder.unreadItemsCount}</span>}
              </button>
            )
          }}
        </FolderTree>
      )}
    </section>
  )
}

const icons: Record<string, LucideIcon> = { INBOX: Inbox, SENT_ITEMS: Send, DELETED: Trash2 }

/** A mailbox that the server cannot read, with the reason. */
function LinkedMailboxErrorItem({ mailbox }: { mailbox: Mailbox }) {
  const t = useT()
  const { alert } = useDialogs()
  const { mailboxPrimaryAddress: email, loadErrorType, loadErrorMessage } = mailbox
  const explain = () => {
    // Searching the list instead of using loadErrorType directly narrows it to the types that have
    // their own texts. AUTH_ERROR leads to LINKED_MAILBOX_ERROR.AUTH_ERROR.TITLE and its
    // description, while a type that is not listed gets the UNKNOWN title and the message that
    // came with the mailbox.
    const known = explained.find((type) => type === loadErrorType)
    void alert({
      title: t(`LINKED_MAILBOX_ERROR.${known ?? 'UNKNOWN'}.TITLE`),
      description: known ? t(`LINKED_MAILBOX_ERROR.${known}.DESCRIPTION`, { email }) : loadErrorMessage,
    })
  }
  return (
    <button type="button" className={css.address} data-broken="" title={email} onClick={explain}>
      <TriangleAlert size={16} aria-label={t('EMAIL.STATUSES.error')} />
      <span className={css.name}>{email}</span>
    </button>
  )
}
/**
 * Each type added here needs a TITLE and a DESCRIPTION text under LINKED_MAILBOX_ERROR.
 */
const explained = ['AUTH_ERROR', 'UNSUPPORTED_ACTION'] as const

/** Unlinks a mailbox. Its mails are not deleted. */
function useRemoveMailbox() {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const remove = useDeleteAndTell()
  // Resolves to true only if the user agreed and remove reported at least one deleted entry.
  // Callers use this to decide whether to close what they show about the mailbox.
  return async ({ id, mailboxPrimaryAddress: address }: Mailbox) => {
    const isSure = await confirmDelete({
      title: t('ASSIGN_INCOMING_EMAILS.UNLINK'),
      description: t('ASSIGN_INCOMING_EMAILS.UNLINK.DESCRIPTION', { address }),
    })
    // If the user cancels, the left side is false and remove is never called.
    return isSure && (await remove({ type: 'mailbox', ids: [id] })).length > 0
  }
}

/** The mailboxes on a phone, in a drawer that a button in the page header opens. */
export function MobileMailboxSidebar() {
  const t = useT()
  const mailboxes = use(MailboxesContext)
  const [isOpen, setOpen] = useState(false)
  const title = t('ASSIGN_INCOMING_EMAILS.MOBILE_SIDEBAR_TITLE')
  // Keeps the same object until the title changes, so opening or closing the drawer does not hand
  // NavigationOverlay a new initial view. The mailboxes still stay current, because MailboxSidebar
  // reads them from the context and not from this object.
  const view = useMemo(() => ({ title, view: <MailboxSidebar /> }), [title])
  // Closes the drawer, then passes the folder on to the handler of the outer context, which does
  // the actual selecting.
  const onSelect = (folder: SelectedMailboxFolder) => {
    setOpen(false)
    mailboxes.onSelect(folder)
  }
  // The provider must enclose the overlay, otherwise the sidebar in it would call the outer
  // handler and the drawer would stay open after a selection.
  return (
    <MailboxesContext value={{ ...mailboxes, onSelect }}>
      <InPageHead>
        <IconButtonWithTooltip size="large" icon={<Menu size={20} />} tooltip={title} onClick={() => setOpen(true)} />
      </InPageHead>
      <NavigationOverlay withBreadcrumbs open={isOpen} close={() => setOpen(false)} initialView={view} />
    </MailboxesContext>
  )
}
