import { Checkbox } from '../../ui/Checkbox.tsx'
import css from './grid.module.css'
import type { stickyProps } from './sticky.ts'
import { SELECT_BOX_MARKER } from './useRowEvents.ts'

/** The cell with a row's check box. Clicks reach the row, which knows the rules of selecting. */
export function SelectionBox({ isSelected, sticky }: { isSelected: boolean; sticky: ReturnType<typeof stickyProps> }) {
  return (
    <div role="gridcell" className={css.boxCell} data-lead {...sticky} {...{ [`data-${SELECT_BOX_MARKER}`]: true }}>
      <Checkbox checked={isSelected} readOnly tabIndex={-1} aria-hidden />
    </div>
  )
}
