import css from './grid.module.css'
import type { stickyProps } from './sticky.ts'
import { TableCheckbox } from './TableCheckbox.tsx'
import { SELECT_BOX_MARKER } from './useRowSelection.ts'

/** The cell with a row's check box. Clicks reach the row, which knows the rules of selecting. */
export function SelectionBox({ isSelected, sticky }: { isSelected: boolean; sticky: ReturnType<typeof stickyProps> }) {
  return (
    <div role="gridcell" className={css.boxCell} {...sticky} {...{ [`data-${SELECT_BOX_MARKER}`]: true }}>
      <TableCheckbox checked={isSelected} readOnly tabIndex={-1} aria-hidden />
    </div>
  )
}
