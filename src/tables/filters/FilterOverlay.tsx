import { ChevronRight } from 'lucide-react'
import { createContext, use, useMemo, useState } from 'react'
import { findText, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import type { GridColumn } from '../columns.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { FilterEditor, hasFilterEditor, isFilterable } from './FilterEditor.tsx'
import { areRemovable, getFilterLabel, isFilterValueEmpty } from './filterKinds.ts'
import css from './filters.module.css'
import { FilterType } from './filterTypes.ts'
import { useFilterSetter } from './useFilterSetter.ts'

interface Cards {
  /** The ids of the columns that have a card, in order. */
  shown: string[]
  open: string | undefined
  add: (columnId: string) => void
  toggle: (columnId: string) => void
}
const CardsContext = createContext<Cards | null>(null)

/** All filters of a list in a drawer: first the active ones, then the other columns that can be filtered. */
export function FilterOverlay({ onClose }: { onClose: () => void }) {
  const t = useT()
  const columns = useFilterColumns()
  const [shown, setShown] = useState(() => columns.filter((column) => !isFilterValueEmpty(column)).map(({ id }) => id))
  const [open, setOpen] = useState<string>()
  const cards: Cards = {
    shown,
    open,
    add(columnId) {
      setShown((before) => [...before.filter((id) => id !== columnId), columnId])
      setOpen(columnId)
    },
    toggle: (columnId) => setOpen(open === columnId ? undefined : columnId),
  }
  const initialView = useMemo(
    () => ({
      title: t('COMMON.FILTERS'),
      view: <AllFilters />,
      breadcrumbRightElement: <OverlayActions onClose={onClose} />,
    }),
    [t, onClose],
  )
  return (
    <CardsContext value={cards}>
      <NavigationOverlay open close={onClose} withBreadcrumbs className={css.drawer} initialView={initialView} />
    </CardsContext>
  )
}

const useFilterColumns = () =>
  useTableValue((table) => table.columns).filter((column) => isFilterable(column) && !column.filterValue?.readOnly)

function OverlayActions({ onClose }: { onClose: () => void }) {
  const t = useT()
  const table = useTable()
  const filters = useTableValue(({ state }) => state.filters)
  if (!filters.length) return null
  return (
    <>
      {areRemovable(filters) && (
        <BaseActionButton title={t('FILTERS.CLEAR_ALL_FILTERS')} onClick={() => table.setAllFilters([])} />
      )}
      <BaseActionButton title={t('FILTERS.APPLY')} onClick={onClose} />
    </>
  )
}

function AllFilters() {
  const t = useT()
  const { shown } = use(CardsContext)!
  const columns = useFilterColumns()
  return (
    <>
      <div className={css.cards}>
        {shown.map((id) => {
          const column = columns.find((column) => column.id === id)
          return column && <FilterCard key={id} column={column} />
        })}
        <TitledDivider title={t('COMMON.ADD_FILTER')} />
      </div>
      <FilterNavigation />
    </>
  )
}

function FilterCard({ column }: { column: GridColumn }) {
  const { open, toggle } = use(CardsContext)!
  const setValue = useFilterSetter(column)
  const isOpen = open === column.id && hasFilterEditor(column)
  const isEmpty = isFilterValueEmpty(column)
  return (
    <section className={css.card}>
      <div className={css.cardHead}>
        <button type="button" className={css.cardTitle} aria-expanded={isOpen} onClick={() => toggle(column.id)}>
          <ChevronRight size={20} aria-hidden />
          {column.title}
          <span className={`${css.cardValue} ${text.ellipsis}`}>{!isEmpty && valueText(column)}</span>
        </button>
        {!isEmpty && <RemoveButton onClick={() => setValue(null)} />}
      </div>
      {isOpen && (
        <div className={css.cardBody}>
          <FilterEditor column={column} />
        </div>
      )}
    </section>
  )
}

const valueText = (column: GridColumn) =>
  column.filterType === FilterType.Search ? `"${getFilterLabel(column).trim()}"` : getFilterLabel(column)

/** The columns of one group, or the columns without a group followed by the groups. */
function FilterNavigation({ group }: { group?: string }) {
  const { shown, add } = use(CardsContext)!
  const { go, goBack } = useHistoryStack()
  const offered = useFilterColumns().filter((column) => isFilterValueEmpty(column) && !shown.includes(column.id))
  const groups = group ? [] : [...new Set(offered.flatMap((column) => column.group ?? []))]
  return (
    <>
      {offered
        .filter((column) => column.group === group)
        .map((column) => (
          <button
            key={column.id}
            type="button"
            className={css.choice}
            onClick={() => {
              add(column.id)
              void goBack(0)
            }}
          >
            {column.title}
          </button>
        ))}
      {groups.map((key) => {
        const title = findText(key) ?? key
        return (
          <button
            key={key}
            type="button"
            className={css.choice}
            onClick={() => void go({ title, view: <FilterNavigation group={key} /> })}
          >
            {title}
            <ChevronRight size={20} aria-hidden />
          </button>
        )
      })}
    </>
  )
}
