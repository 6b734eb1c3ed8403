import { ListFilter } from 'lucide-react'
import { type MouseEvent, type ReactNode, useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { NavigationPopover } from '../../ui/stack/NavigationPopover.tsx'
import type { GridColumn } from '../columns.ts'
import { useTableValue } from '../grid/useTable.tsx'
import { FilterEditor, hasFilterEditor } from './FilterEditor.tsx'
import css from './filters.module.css'

type Open = (event: MouseEvent<HTMLElement>) => void

interface Props {
  column: GridColumn
  /**
   * Draws the element that opens the editor, by default a funnel. Receives undefined if the column has no editor or the
   * filter is fixed.
   */
  children?: (open: Open | undefined) => ReactNode
}

/** Opens the filter editor of a column, from the funnel in its header or from its chip. */
export function ColumnFilter({ column, children = (open) => open && <Funnel column={column} open={open} /> }: Props) {
  const [opened, setOpened] = useState<{ anchor: HTMLElement; place: { left: number; top: number } }>()
  const { id, title } = column
  const view = useMemo(() => ({ title, view: <OpenEditor columnId={id} /> }), [title, id])
  const isEditable = hasFilterEditor(column) && !column.filterValue?.readOnly
  const open: Open = (event) => {
    // Otherwise the header would sort, and the toolbar would open all filters.
    event.stopPropagation()
    const { left, bottom: top } = event.currentTarget.getBoundingClientRect()
    setOpened({ anchor: event.currentTarget, place: { left, top } })
  }
  return (
    <>
      {children(isEditable ? open : undefined)}
      {opened && (
        <NavigationPopover
          open
          onClose={() => setOpened(undefined)}
          anchorEl={opened.anchor}
          // The first choice moves the chip to the active filters.
          anchorPosition={opened.place}
          transformOrigin={{ vertical: 'top', horizontal: 'left' }}
          initialView={view}
        />
      )}
    </>
  )
}

function Funnel({ column, open }: { column: GridColumn; open: Open }) {
  const t = useT()
  return (
    <button
      type="button"
      className={css.funnel}
      aria-label={`${t('COMMON.FILTER')}: ${column.title}`}
      aria-haspopup="dialog"
      data-active={column.filterValue ? '' : undefined}
      onClick={open}
    >
      <ListFilter size={16} aria-hidden />
    </button>
  )
}

/** Subscribes to the column, so that the open editor shows changes made elsewhere. */
function OpenEditor({ columnId }: { columnId: string }) {
  const column = useTableValue(({ columnsById }) => columnsById[columnId])
  return <div className={css.popover}>{column && <FilterEditor column={column} />}</div>
}
