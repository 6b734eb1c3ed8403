import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useUser } from '../core/user.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import { useDeleteEntity } from '../data/deleting.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { arrange, withColumns } from '../tables/arrangement.ts'
import { isInForce, needsCustomFields, readSavedFilter, type SavedListFilter } from '../tables/filters/savedFilter.ts'
import { useTable, useTableValue } from '../tables/grid/useTable.tsx'
import { useColumnLayoutSettings } from '../tables/useColumnLayoutSettings.ts'
import { QuickFilterSection, QuickFilterSectionHeader } from '../tables/view/QuickFilters.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton, RemoveButton } from '../ui/buttons/iconButtons.tsx'
import { useDeleteDialog } from '../ui/layers/deleteDialog.ts'
import { CheckList } from '../ui/lists/CheckList.tsx'
import { Indicator } from '../ui/look/Indicator.tsx'
import { AddIcon } from '../ui/look/icons.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { SavedListFilterEditor } from './SavedListFilterEditor.tsx'

/** The saved filters of a list: the user's own and the general ones. */
export function SavedListFilters() {
  const user = useUser()
  const entity = useTable().entity!
  const personal = useSavedFilters(entity, false, user?.benutzerCode)
  const general = useSavedFilters(entity, true)
  const sections = [
    <Section key="personal" filters={personal} global={false} mayChange />,
    <Section key="general" filters={general} global mayChange={!!user?.isMaster} />,
  ]
  return general.length > 0 && personal.length === 0 ? sections.reverse() : sections
}

/** Applies a saved filter. It contains the columns of the table, so the lines of cards do not change. */
function useApply() {
  const table = useTable()
  const { arrangement, onArrange } = useColumnLayoutSettings({ layout: 'table', entityType: table.entity! })
  return ({ filter }: SavedListFilter) => {
    const { visibleColumns, ...state } = readSavedFilter(filter, table)
    table.change(state)
    const moved = arrange(table.listColumns, arrangement).filter(
      ({ id, hidden = false, fixed }) => visibleColumns && !fixed && visibleColumns.includes(id) === hidden,
    )
    const changes = moved.map(({ id, hidden }) => [id, { hidden: !hidden }] as const)
    if (changes.length > 0) onArrange(withColumns(arrangement, Object.fromEntries(changes)))
  }
}

/**
 * A saved filter with custom fields waits until these are loaded: without their conditions the list would show too
 * much.
 */
function useChoose() {
  const apply = useApply()
  const { missing } = useCustomFieldsContext()
  const awaited = useRef<SavedListFilter>(undefined)
  const isReadable = ({ filter }: SavedListFilter) => !missing || !needsCustomFields(filter)
  const goOn = useEffectEvent(() => {
    if (missing || !awaited.current) return
    apply(awaited.current)
    awaited.current = undefined
  })
  useEffect(() => goOn(), [missing])
  const choose = (saved: SavedListFilter) => {
    awaited.current = isReadable(saved) ? undefined : saved
    if (!awaited.current) apply(saved)
    else if (missing?.failed) void missing.refetch()
  }
  return { isReadable, choose }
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
  filters: SavedListFilter[]
  /** The filters are visible to all users. */
  global: boolean
  mayChange: boolean
}

function Section({ filters, global, mayChange }: SectionProps) {
  const t = useT()
  const [editor, setEditor] = useState<{ target: HTMLElement; filter?: SavedListFilter }>()
  const remove = useRemoveSavedFilter()
  const table = useTable()
  const view = useTableValue((table) => table.view)
  const toFilter = useTableValue((table) => table.toFilter)
  const { isReadable, choose } = useChoose()
  const disabled = { disabled: !mayChange, disableReason: t('RIGHTS.MISSING') }
  const addLabel = t(global ? 'TICKET.ADD_GENERAL_FILTER' : 'TICKET.ADD_PERSONAL_FILTER')
  const find = (id: number) => filters.find((filter) => filter.id === id)
  return (
    <QuickFilterSection>
      <QuickFilterSectionHeader>
        <TitledDivider size="part" title={t(global ? 'TICKET.GENERAL_FILTERS' : 'TICKET.PERSONAL_FILTERS')} />
        <IconButtonWithTooltip
          {...disabled}
          quiet
          icon={<AddIcon size={20} />}
          tooltip={addLabel}
          onClick={({ currentTarget }) => setEditor({ target: currentTarget })}
        />
      </QuickFilterSectionHeader>
      <CheckList
        hideCheckboxs
        style={{ paddingLeft: 0 }}
        all={filters}
        value={filters.filter(
          (saved) => isReadable(saved) && isInForce(readSavedFilter(saved.filter, table), { view, toFilter }),
        )}
        onChange={([filter]) => filter && choose(filter)}
        renderSideElementOnHover={(id) => (
          <>
            <ActionIconButton
              action="edit"
              {...disabled}
              size="small"
              iconSize={18}
              onClick={({ currentTarget }) => setEditor({ target: currentTarget, filter: find(id) })}
            />
            <RemoveButton {...disabled} size="small" onClick={() => void remove(id)} />
          </>
        )}
        renderIndicator={(id) => {
          const saved = find(id)
          return saved && isReadable(saved) && <SavedFilterCount text={saved.filter} />
        }}
      />
      {editor && (
        <SavedListFilterEditor {...editor} global={global} filters={filters} onClose={() => setEditor(undefined)} />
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
    // The client has already shown the error of a failed request.
    const result = await remove({ type: 'savedListFilter', ids }).catch(() => undefined)
    const [refusal] = result?.refused ?? []
    if (refusal) await showDeleteDialog({ type: 'prevent', preventMessage: refusal.message })
  }
}

/** The number of records that match the saved filter. */
function SavedFilterCount({ text }: { text: string | null }) {
  const table = useTable()
  const toFilter = useTableValue((table) => table.toFilter)
  const { filter } = toFilter(readSavedFilter(text, table).filters)
  const request = { untyped: true, live: true, entity: table.rowEntity!, data: { id: null }, filter } as const
  const { total, pending } = useDataProvider({ ...request, skip: !filter }, 1)
  return !pending && filter && <Indicator variant="secondary" value={total} />
}
