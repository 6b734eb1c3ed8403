import ClickAwayListener from '@mui/material/ClickAwayListener'
import Popper from '@mui/material/Popper'
import type { ReactNode } from 'react'
import { Layer } from '../layers/layers.tsx'
import css from './PickerDropdown.module.css'

interface Props {
  open: boolean
  /** The field under which the panel hangs. */
  anchorEl: HTMLElement | null
  onHide?: () => void
  children: ReactNode
}

/** A panel below a field that leaves the focus in the field, so that typing goes on. */
export function PickerDropdown({ open, anchorEl, onHide, children }: Props) {
  return (
    <Popper open={open && !!anchorEl} anchorEl={anchorEl} placement="bottom-start" className={css.layer}>
      <Layer leave={() => onHide?.()} />
      <ClickAwayListener
        // Fields stop the clicks inside them, and after a click that it has missed the listener takes the next for it.
        mouseEvent="onMouseUp"
        // The mouse events of a tap come after it: by then a field in the panel has been left, and its change has been told.
        touchEvent={false}
        onClickAway={(event) => !anchorEl?.contains(event.target as Node) && onHide?.()}
      >
        <div className={css.panel}>{children}</div>
      </ClickAwayListener>
    </Popper>
  )
}
