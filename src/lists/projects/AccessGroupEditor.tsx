import { useRef, useState } from 'react'
import { useAccessGroups } from '../../data/accessGroups.ts'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { CloseIcon, DeleteIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useUnsavedInput } from '../../ui/stack/leaving.ts'
import css from './AccessGroupEditor.module.css'

interface Props {
  /** Without an id a new group is created. */
  id?: number
  onDeleted: () => void
}

/** Edits the name and the members of a user group. Each change is saved immediately. */
export function AccessGroupEditor({ id: given, onDeleted }: Props) {
  const t = useT()
  const { confirm } = useDialogs()
  const { groups } = useAccessGroups()
  const [id, setId] = useState(given)
  const group = groups.find((group) => group.id === id)
  const members = group?.users ?? []
  const [typed, type] = useState<string>()
  // Once the name is stored, it follows the changes of colleagues again.
  if (group && typed === group.name) type(undefined)
  const name = typed ?? group?.name ?? ''
  useUnsavedInput(!!name && name !== group?.name)
  // An empty name is not saved, even when the members change.
  const validName = name.trim() ? name : group?.name
  const [save] = useDataMutation({ entity: 'projectAccessGroup', responseData: { id: null } })
  const remove = useDeleteAndTell()

  const read = useReadRecords()
  const findNew = async () => {
    const data = { id: null, name: null }
    const stored = await read({ untyped: true, entity: 'projectAccessGroup', data }, WHOLE_LIST)
    return stored.find((one) => one.name === validName && !groups.some((known) => known.id === one.id))
  }
  // Saves run one after the other, because the first answer contains the id of a new group.
  const saving = useRef(Promise.resolve({ id: given, isSaved: true }))
  const change = (users: { add?: readonly number[]; remove?: readonly number[] } = {}) => {
    saving.current = saving.current.then(async ({ id: known }) => {
      const relations = { users: { add: [], remove: [], ...users } }
      const isNew = known === undefined && !users.add
      const { saved } = await save({ id: known ?? 0, name: validName }, { relations, ...(isNew && { find: findNew }) })
      if (saved) setId(saved.id)
      return { id: saved?.id ?? known, isSaved: !!saved }
    })
    return saving.current
  }

  const add = async (user: AnyRecord) => {
    const other = groups.find(({ users }) => users.some(({ id }) => id === user.id))
    if (other) {
      const { firstName, lastName } = user
      const description = t('COMMON.RIGHTS_GROUP.ALREADY_IN', { firstName, lastName, groupName: other.name })
      if (!(await confirm({ title: t('COMMON.RIGHTS_GROUP.TITLE'), description }))) return
    }
    // Adds the user to the new group first, so that a failure does not leave them without a group.
    const { isSaved } = await change({ add: [user.id] })
    if (isSaved && other)
      await save({ id: other.id, name: other.name }, { relations: { users: { add: [], remove: [user.id] } } })
  }
  const dissolve = async () => {
    const description = t('COMMON.RIGHTS_GROUP.DELETE')
    if (!(await confirm({ title: t('MASK.REMOVE'), description }))) return
    const deleted = await remove({ type: 'projectAccessGroup', ids: [id!] })
    if (deleted.length) onDeleted()
  }

  return (
    <div className={css.editor}>
      <div className={css.head}>
        <LabeledInput
          autoFocus
          required
          label={t('COMMON.NAME')}
          value={name}
          onChange={({ target }) => type(target.value)}
          onBlur={() => {
            if (name.trim() && name !== group?.name) void change()
          }}
        />
        <IconButtonWithTooltip
          icon={<DeleteIcon />}
          tooltip={t('MASK.REMOVE')}
          disabled={!group}
          onClick={() => void dissolve()}
        />
      </div>
      <TitledDivider size="part" title={t('COMMON.USER')} />
      {members.map(({ id, displayName }) => (
        <div key={id} className={css.member}>
          <UserAvatar userId={id} size="l" />
          <span className={text.ellipsis}>{displayName}</span>
          <IconButtonWithTooltip
            quiet
            size="small"
            icon={<CloseIcon size={16} />}
            aria-label={`${t('MASK.REMOVE')}: ${displayName}`}
            onClick={() => void change({ remove: [id] })}
          />
        </div>
      ))}
      <PickerPopover
        picker={
          <RecordPicker
            of="user"
            disabledItemsIds={members.map(({ id }) => id)}
            onChange={(user: AnyRecord | null) => user && void add(user)}
          />
        }
      >
        {({ ref, onClick }) => (
          <PickerTargetButton ref={ref} label={t('FIELDS.findUser')} disabled={!name.trim()} onClick={onClick} />
        )}
      </PickerPopover>
    </div>
  )
}
