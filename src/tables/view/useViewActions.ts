import {
  ArrowDownNarrowWide,
  ArrowUpNarrowWide,
  LayoutDashboard,
  LayoutGrid,
  LayoutList,
  Printer,
  Rows3,
} from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { namedAction } from '../../ui/buttons/actions.ts'
import type { MenuAction } from '../../ui/layers/ToolbarMenu.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import type { ToolbarPopoverType } from './ToolbarPopover.tsx'
import type { LayoutState } from './tableLayout.ts'
import type { TableActions, TableAreas } from './types.ts'
import { usePrintList } from './usePrinting.ts'

export interface ToolbarProps {
  actions: TableActions
  /** Undefined if the list has no cards. */
  layout: LayoutState | undefined
  /** Opens the popover or overlay of a button or menu entry, popovers at the given element. */
  open: (what: ToolbarPopoverType | 'filter' | 'settings', anchor?: HTMLElement) => void
  leftArea?: TableAreas['left']
  /** A preview shows the selected record and its actions. */
  isPreviewed?: boolean
}

/** The actions that change what a list shows and how; undefined where the list does not offer it. */
export function useViewActions({ actions, layout, open }: ToolbarProps) {
  const t = useT()
  const table = useTable()
  const print = usePrintList()
  // A phone's home page has no custom widgets, and phones rarely have a printer.
  const isPhone = !useIsScreenFrom('sm')
  const isCards = layout?.[0] === 'cards'
  const [sort] = useTableValue(({ state }) => state.sortBy)
  const columnsById = useTableValue((table) => table.columnsById)
  const sortedBy = sort && columnsById[sort.id]?.title
  const isSortable = Object.values(columnsById).some((column) => column?.canSort)

  return {
    group:
      actions.groupingEnabled === false
        ? undefined
        : { ...namedAction('group', {}, t), opensAt: (button) => open('group', button) },
    columns: {
      ...namedAction('columns', {}, t),
      opensAt: (button) => open('columns', button),
      ...(isCards && { title: t('MASK.ROWS'), IconComponent: LayoutList }),
    },
    layout: layout && {
      title: t('COMMON.LAYOUT_MODE'),
      IconComponent: LayoutGrid,
      opensAt: (button) => open('layout', button),
    },
    createWidget:
      actions.createWidget && !isPhone
        ? { title: t('INPUTS.CREATE_WIDGET'), IconComponent: LayoutDashboard, onClick: actions.createWidget }
        : undefined,
    print: isPhone ? undefined : { title: t('INPUTS.PRINT'), IconComponent: Printer, onClick: () => void print() },
    settings: { title: t('SETTINGS.SETTINGS'), IconComponent: SettingsIcon, onClick: () => open('settings') },
    sortColumn: isSortable
      ? {
          title: isCards
            ? t(sortedBy ? 'COMMON.SORT_ROW' : 'COMMON.SORT_ROW_EMPTY', { row: sortedBy })
            : t(sortedBy ? 'COMMON.SORT_COLUMN' : 'COMMON.SORT_COLUMN_EMPTY', { column: sortedBy }),
          IconComponent: Rows3,
          opensAt: (button) => open('sort', button),
        }
      : undefined,
    sortOrder: sort && {
      title: t(sort.desc ? 'COMMON.SORT_ORDER_DESC' : 'COMMON.SORT_ORDER_ASC'),
      IconComponent: sort.desc ? ArrowUpNarrowWide : ArrowDownNarrowWide,
      onClick: () => table.setSortBy([{ ...sort, desc: !sort.desc }]),
    },
  } satisfies Record<string, MenuAction | undefined>
}
