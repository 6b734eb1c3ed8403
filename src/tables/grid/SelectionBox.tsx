import type { HTMLAttributes } from 'react'
import { CheckboxPicture } from '../../ui/fields/Checkbox.tsx'
import css from './grid.module.css'
import { SELECT_BOX_MARKER } from './useRowEvents.ts'

/** The cell with a row's check box. The row handles the clicks according to the selection rules. */
export function SelectionBox({ isSelected, sticky }: { isSelected: boolean; sticky?: HTMLAttributes<HTMLElement> }) {
  return (
    <div role="gridcell" className={css.boxCell} data-lead {...sticky} {...{ [`data-${SELECT_BOX_MARKER}`]: true }}>
      <CheckboxPicture checked={isSelected} />
    </div>
  )
}
