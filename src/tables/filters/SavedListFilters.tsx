import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDeleteEntity } from '../../data/deleting.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { BaseActionButton } from '../../ui/BaseActionButton.tsx'
import { CheckList } from '../../ui/CheckList.tsx'
import { useDeleteDialog } from '../../ui/deleteDialog.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { Indicator } from '../../ui/Indicator.tsx'
import { RemoveButton } from '../../ui/iconButtons.tsx'
import { AddIcon, EditIcon } from '../../ui/icons.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import { toDataFilter } from '../data/tableQuery.ts'
import { useTableStateBag } from '../grid/stateBag.tsx'
import { QuickFilterSection, QuickFilterSectionHeader } from '../view/QuickFilters.tsx'
import { useTableLayoutContext } from '../view/tableLayout.tsx'
import { SavedListFilterEditor } from './SavedListFilterEditor.tsx'
import { applySavedFilter, readSavedFilter, savedFilters } from './savedFilter.ts'

export interface SavedListFilter {
  id: number
  name: string
  userId: number
  global: boolean
  filter: string | null
}

interface Props {
  entity: EntityType
  /** What is chosen among the list's own quick filters; it takes the mark from a saved one. */
  value?: unknown
  onChange?: (filter: SavedListFilter) => void
}

/** The states of a list that were saved under a name: the user's own, and those for everybody. */
export function SavedListFilters({ entity, value, onChange }: Props) {
  const user = useUser()
  const personal = useSavedFilters(entity, false, user?.benutzerCode)
  const general = useSavedFilters(entity, true)
  const [applied, setApplied] = useState<SavedListFilter>()
  const table = useTableStateBag()?.tableInstance
  const [layout] = useTableLayoutContext()
  const apply = (filter: SavedListFilter) => {
    if (!table) return
    applySavedFilter(table, filter.filter, layout === 'table')
    setApplied(filter)
    onChange?.(filter)
  }
  const section = { entity, applied: value ? undefined : applied, onApply: apply }
  const sections = [
    <Section key="personal" {...section} filters={personal} global={false} mayChange />,
    <Section key="general" {...section} filters={general} global mayChange={!!user?.isMaster} />,
  ]
  return general.length > 0 && personal.length === 0 ? sections.reverse() : sections
}

function useSavedFilters(entity: EntityType, global: boolean, userId?: number): SavedListFilter[] {
  const { data } = useDataProvider({
    live: true,
    entity: 'savedListFilter',
    data: { id: null, name: null, userId: null, global: null, filter: null },
    filter: [
      { objectType: { $eq: ObjectTypeByEntity[entity] } },
      { version: { $eq: 'v1' } },
      { global: { $eq: global } },
      ...(global ? [] : [{ userId: { $eq: userId } }]),
    ],
    sort: [{ field: 'name', direction: 'ASCENDING' }],
  })
  return data.filter((filter) => !!filter)
}

interface SectionProps {
  entity: EntityType
  filters: SavedListFilter[]
  /** For everybody. */
  global: boolean
  mayChange: boolean
  applied: SavedListFilter | undefined
  onApply: (filter: SavedListFilter) => void
}

function Section({ entity, filters, global, mayChange, applied, onApply }: SectionProps) {
  const t = useT()
  const [editor, setEditor] = useState<{ target: HTMLElement; filter?: SavedListFilter }>()
  const remove = useRemoveSavedFilter()
  const disabled = { disabled: !mayChange, disableReason: t('RIGHTS.MISSING') }
  const addLabel = t(global ? 'TICKET.ADD_GENERAL_FILTER' : 'TICKET.ADD_PERSONAL_FILTER')
  const find = (id: number) => filters.find((filter) => filter.id === id)
  return (
    <QuickFilterSection>
      <QuickFilterSectionHeader>
        <TitledDivider title={t(global ? 'TICKET.GENERAL_FILTERS' : 'TICKET.PERSONAL_FILTERS')} />
        <IconButtonWithTooltip
          {...disabled}
          size="small"
          icon={<AddIcon size={18} />}
          tooltip={addLabel}
          onClick={({ currentTarget }) => setEditor({ target: currentTarget })}
        />
      </QuickFilterSectionHeader>
      <CheckList
        hideCheckboxs
        style={{ paddingLeft: 0 }}
        all={filters}
        value={filters.filter(({ id }) => id === applied?.id)}
        onChange={([filter]) => filter && onApply(filter)}
        renderSideElementOnHover={(id) => (
          <>
            <IconButtonWithTooltip
              {...disabled}
              size="small"
              icon={<EditIcon size={18} />}
              tooltip={t('COMMON.EDIT')}
              onClick={({ currentTarget }) => setEditor({ target: currentTarget, filter: find(id) })}
            />
            <RemoveButton {...disabled} size="small" onClick={() => void remove(id)} />
          </>
        )}
        renderIndicator={(id) => <SavedFilterCount entity={entity} text={find(id)?.filter ?? null} />}
      />
      {filters.length === 0 && (
        <BaseActionButton
          disabled={!mayChange}
          icon={<AddIcon size={18} />}
          title={addLabel}
          onClick={({ currentTarget }) => setEditor({ target: currentTarget as HTMLElement })}
        />
      )}
      {editor && (
        <SavedListFilterEditor
          {...editor}
          entity={entity}
          global={global}
          filters={filters}
          onClose={() => setEditor(undefined)}
        />
      )}
    </QuickFilterSection>
  )
}

function useRemoveSavedFilter() {
  const { showDeleteDialog } = useDeleteDialog()
  const [remove] = useDeleteEntity()
  return async (id: number) => {
    const ids = [id]
    if ((await showDeleteDialog({ type: 'confirm', ids })) === 'close') return
    const { refused } = await remove({ type: 'savedListFilter', ids })
    if (refused[0]) await showDeleteDialog({ type: 'prevent', preventMessage: refused[0].message })
  }
}

/** How many records the saved filter would show now. */
function SavedFilterCount({ entity, text }: { entity: EntityType; text: string | null }) {
  const columns = Object.values(useTableStateBag()?.columnsById ?? {})
  const filter = toDataFilter(savedFilters(readSavedFilter(text).settings, columns), entity)
  const { total, pending } = useDataProvider(
    { untyped: true, live: true, entity, data: { id: null }, filter },
    columns.length === 0,
    1,
  )
  return !pending && <Indicator variant="secondary" value={total} />
}
