import { type FormEvent, useState } from 'react'
import { useUser } from '../core/user.tsx'
import { useDataMutation } from '../data/save.ts'
import { useT } from '../i18n/texts.ts'
import { GuardedClose } from '../masks/saving/GuardedClose.tsx'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { arrange } from '../tables/arrangement.ts'
import { describeList, type SavedListFilter } from '../tables/filters/savedFilter.ts'
import { useTable, useTableValue } from '../tables/grid/useTable.tsx'
import { useColumnLayoutSettings } from '../tables/useColumnLayoutSettings.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../ui/fields/LabeledInput.tsx'
import { useDialogs } from '../ui/layers/dialogs.tsx'
import { Popover } from '../ui/layers/Popover.tsx'
import text from '../ui/look/text.module.css'
import css from './SavedListFilterEditor.module.css'

interface Props {
  target: HTMLElement
  /** The filter to change. Without it a new one is created. */
  filter?: SavedListFilter
  global: boolean
  /** The filters of the same kind, whose names are already taken. */
  filters: SavedListFilter[]
  onClose: () => void
}

/** Saves the state of the list under a name. An existing filter only takes it over if the user wants that. */
export function SavedListFilterEditor({ target, filter, filters, onClose, ...kind }: Props) {
  const t = useT()
  const user = useUser()
  const { confirm } = useDialogs()
  const [save] = useDataMutation({
    entity: 'savedListFilter',
    responseData: { id: null, name: null, global: null, filter: null },
  })
  const [name, setName] = useState(filter?.name ?? '')
  const [global, setGlobal] = useState(kind.global)
  const [isSaving, setSaving] = useState(false)
  const table = useTable()
  const entity = table.entity!
  const view = useTableValue((table) => table.view)
  const listColumns = useTableValue((table) => table.listColumns)
  const { arrangement } = useColumnLayoutSettings({ layout: 'table', entityType: entity })
  const shown = arrange(listColumns, arrangement).filter(({ hidden }) => !hidden)
  const present = describeList(
    view,
    shown.map(({ id }) => id),
  )
  const [takesView, setTakesView] = useState(!filter)
  const content = takesView ? present : filter!.filter
  const isTyped = name !== (filter?.name ?? '') || global !== kind.global
  const isChanged = !filter || name !== filter.name || global !== filter.global || content !== filter.filter

  const submit = async (event: FormEvent) => {
    event.preventDefault()
    const namesake = filters.find((other) => other.name === name && other.id !== filter?.id)
    if (
      namesake &&
      !(await confirm({
        title: t('ALERTS.CONFIRM'),
        description: t('TICKET.OVERWRITE_ALERT'),
        confirmLabel: t('ALERTS.BTN_SAVE'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      }))
    )
      return
    const known = namesake ?? filter
    const created = { userId: user?.benutzerCode, version: 'v1', objectType: ObjectTypeByEntity[entity] }
    const isSame = known?.filter === content
    setSaving(true)
    const { failed } = await save({
      ...(known ? { id: known.id } : created),
      name,
      global,
      ...(!isSame && { filter: content }),
    })
    setSaving(false)
    if (failed) return
    onClose()
  }
  return (
    <GuardedClose isDirty={isTyped} onClose={onClose}>
      {(close) => (
        <Popover open anchorEl={target} onClose={close} anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}>
          <form className={css.saving} onSubmit={(event) => void submit(event)}>
            <h4 className={text.heading4}>{t('COMMON.FILTER')}</h4>
            <LabeledInput
              required
              autoFocus
              autoComplete="off"
              label={t('COMMON.NAME')}
              value={name}
              onChange={({ target }) => setName(target.value)}
            />
            <div className={css.savedFor}>
              <LabeledCheckbox
                control="radio"
                name="savedFor"
                label={t('TICKET.GENERAL')}
                disabled={!user?.isMaster}
                title={user?.isMaster ? undefined : t('RIGHTS.MISSING')}
                checked={global}
                onChange={() => setGlobal(true)}
              />
              <LabeledCheckbox
                control="radio"
                name="savedFor"
                label={t('TICKET.PERSONAL')}
                checked={!global}
                onChange={() => setGlobal(false)}
              />
            </div>
            {filter && filter.filter !== present && (
              <LabeledCheckbox
                label={t('TICKET.FILTER_TAKES_VIEW')}
                checked={takesView}
                onChange={({ target }) => setTakesView(target.checked)}
              />
            )}
            <div className={css.savingActions}>
              <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onClose} />
              <BaseActionButton
                type="submit"
                title={t('ALERTS.BTN_SAVE')}
                disabled={!name.trim() || !isChanged || isSaving}
              />
            </div>
          </form>
        </Popover>
      )}
    </GuardedClose>
  )
}
