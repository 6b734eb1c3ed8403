/*
 * Builds the menu entries for the view of a list from three sources: the offered actions, the
 * chosen layout and the live table state. Entries with choices hand their button to `open`, which
 * places the popover there, while printing and reversing the sort order act directly on the table.
 * Because titles and sorting are read through `useTableValue`, the labels follow the table.
 */
import { ArrowDownNarrowWide, ArrowUpNarrowWide, LayoutDashboard, LayoutGrid, LayoutList, Printer } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { menuEntry } from '../../ui/buttons/actions.ts'
import type { MenuEntry } from '../../ui/layers/ToolbarMenu.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import type { ToolbarProps } from './TableToolbar.tsx'
import { usePrintList } from './usePrinting.ts'

/** The menu entries that change what a list shows and how; undefined where the list does not offer it. */
export function useViewEntries({ actions, layout, open }: ToolbarProps) {
  const t = useT()
  const table = useTable()
  const print = usePrintList()
  // A phone's home page shows no widgets of one's own, and few phones know a printer.
  const isPhone = !useIsScreenFrom('sm')
  const isCards = layout?.[0] === 'cards'
  // Only the first sort criterion counts for the menu. With an empty list `sort` is undefined, and
  // the entry for the order disappears.
  const [sort] = useTableValue(({ state }) => state.sortBy)
  const columnsById = useTableValue((table) => table.columnsById)
  // Also undefined when the sorted column is not among the present ones; the label then falls back
  // to its `_EMPTY` text.
  const sortedBy = sort && columnsById[sort.id]?.title

  return {
    group:
      actions.groupingEnabled === false
        ? undefined
        : menuEntry('group', { opensAt: (button) => open('group', button) }, t),
    columns: {
      ...menuEntry('columns', { opensAt: (button) => open('columns', button) }, t),
      ...(isCards && { label: t('MASK.ROWS'), Icon: LayoutList }),
    },
    layout: layout && {
      label: t('COMMON.LAYOUT_MODE'),
      Icon: LayoutGrid,
      opensAt: (button) => open('layout', button),
    },
    createWidget:
      actions.createWidget && !isPhone
        ? { label: t('INPUTS.CREATE_WIDGET'), Icon: LayoutDashboard, onClick: actions.createWidget }
        : undefined,
    print: isPhone
      ? undefined
      : {
          label: t('INPUTS.PRINT'),
          Icon: Printer,
          onClick: print,
        },
    settings: { label: t('SETTINGS.SETTINGS'), Icon: SettingsIcon, onClick: () => open('settings') },
    sortColumn: {
      label: isCards
        ? t(sortedBy ? 'COMMON.SORT_ROW' : 'COMMON.SORT_ROW_EMPTY', { row: sortedBy })
        : t(sortedBy ? 'COMMON.SORT_COLUMN' : 'COMMON.SORT_COLUMN_EMPTY', { column: sortedBy }),
      Icon: ArrowDownNarrowWide,
      opensAt: (button) => open('sort', button),
    },
    sortOrder: sort && {
      label: t(sort.desc ? 'COMMON.SORT_ORDER_DESC' : 'COMMON.SORT_ORDER_ASC'),
      Icon: sort.desc ? ArrowUpNarrowWide : ArrowDownNarrowWide,
      // Hands over a list of one, so further criteria are not carried along: a first entry with
      // `desc: false` goes out alone with `desc: true`.
      onClick: () => table.setSortBy([{ ...sort, desc: !sort.desc }]),
    },
  } satisfies Record<string, MenuEntry | undefined>
}
