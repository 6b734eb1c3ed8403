import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { applyMailboxFolderVisibility, type Mailbox } from '../../data/mailboxFolders.ts'
import { useDataMutation } from '../../data/save.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { DeleteIcon } from '../../ui/look/icons.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { FolderTree } from './FolderTree.tsx'
import css from './folders.module.css'
import { buildFolderTree, toggleFolder } from './folders.ts'

/** Selects the visible folders of a mailbox and the blocked senders. */
export function MailboxSettings({ mailbox, onDelete }: { mailbox: Mailbox; onDelete: () => void }) {
  const t = useT()
  const visibility = useSetting(SettingsCatalogue.mailboxFolderVisibility())
  const [{ folder: folders }] = applyMailboxFolderVisibility([mailbox], visibility.value) as [Mailbox]
  return (
    <div className={css.settings}>
      <CollapsibleSection defaultOpen title={t('ASSIGN_INCOMING_EMAILS.SHOW_FOLDERS')}>
        {folders && (
          <FolderTree nodes={buildFolderTree(folders)}>
            {(folder, isAboveShown) => (
              <LabeledCheckbox
                className={css.choice}
                label={folder.name}
                disabled={!isAboveShown}
                checked={isAboveShown && folder.isVisible}
                onChange={() => void visibility.set(toggleFolder(mailbox, folder, visibility.value))}
              />
            )}
          </FolderTree>
        )}
      </CollapsibleSection>
      <CollapsibleSection defaultOpen title={t('ASSIGN_INCOMING_EMAILS.HIDE_ADDRESSES')}>
        <BlockedSendersList />
      </CollapsibleSection>
      <BaseActionButton icon={<DeleteIcon size={20} />} title={t('ASSIGN_INCOMING_EMAILS.UNLINK')} onClick={onDelete} />
    </div>
  )
}

function BlockedSendersList() {
  const t = useT()
  const { data, failed, refetch } = useDataProvider({
    live: true,
    entity: 'incomingMailBlockedSender',
    data: { id: null, address: null },
  })
  const [save] = useDataMutation({ entity: 'incomingMailBlockedSender', responseData: { id: null } })
  const remove = useDeleteAndTell()
  const [typed, type] = useState('')
  useUnsavedChangesGuard(!!typed)
  const add = async () => {
    const address = typed.trim()
    if (address && (await save({ address })).saved) type((now) => (now.trim() === address ? '' : now))
  }
  return (
    <>
      {failed && <FailedAlert onTryAgain={() => void refetch()} text={t('LISTS_PAGES.FAILED')} />}
      <ul>
        {data.map(({ id, address }) => (
          <li key={id} className={css.sender}>
            <span className={css.name} title={address}>
              {address}
            </span>
            <RemoveButton onClick={() => void remove({ type: 'incomingMailBlockedSender', ids: [id] })} />
          </li>
        ))}
      </ul>
      <form
        onSubmit={(event) => {
          event.preventDefault()
          void add()
        }}
      >
        <LabeledInput
          label={t('ASSIGN_INCOMING_EMAILS.ADD_BLOCKED_SENDER_INPUT')}
          autoComplete="off"
          value={typed}
          onChange={({ target }) => type(target.value)}
        />
      </form>
    </>
  )
}
