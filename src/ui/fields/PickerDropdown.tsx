import ClickAwayListener from '@mui/material/ClickAwayListener'
import Popper from '@mui/material/Popper'
import type { ReactNode } from 'react'
import { Layer } from '../layers/layers.tsx'
import css from './PickerDropdown.module.css'

interface Props {
  open: boolean
  /** The field above the panel. */
  anchorEl: HTMLElement | null
  onHide?: () => void
  children: ReactNode
}

/** A panel below a field. The focus stays in the field, so that the user can continue typing. */
export function PickerDropdown({ open, anchorEl, onHide, children }: Props) {
  return (
    <Popper open={open && !!anchorEl} anchorEl={anchorEl} placement="bottom-start" className={css.layer}>
      <Layer leave={() => onHide?.()} />
      <ClickAwayListener
        // Not `onClick`: fields stop the clicks inside them, and the listener would take the next click for the missed
        // one.
        mouseEvent="onMouseUp"
        // Ignores touch events and uses the mouse events that follow a tap. By then, a field in the panel has lost the
        // focus and reported its change.
        touchEvent={false}
        onClickAway={(event) => !anchorEl?.contains(event.target as Node) && onHide?.()}
      >
        <div className={css.panel}>{children}</div>
      </ClickAwayListener>
    </Popper>
  )
}
