import type { ReactNode } from 'react'
import { Popover } from '../../ui/layers/Popover.tsx'
import { DRAG_HOVER_CLOSE_DELAY, linksAndFolders, useAfter, useFavoriteDrop } from './dragging.ts'
import css from './favorites.module.css'

interface Props {
  anchorEl: HTMLElement | null
  onClose: () => void
  children: ReactNode
}

/** A popover of the favourites bar. It closes when the user drags a link out of it, so that the bar is free. */
export function FavoritesPopover({ anchorEl, onClose, children }: Props) {
  const { isOver, drop } = useFavoriteDrop(linksAndFolders, {})
  useAfter(isOver && !!anchorEl, DRAG_HOVER_CLOSE_DELAY, onClose)
  return (
    <Popover
      ref={drop}
      open={!!anchorEl}
      anchorEl={anchorEl}
      onClose={onClose}
      anchorOrigin={{ vertical: 'top', horizontal: 'center' }}
      transformOrigin={{ vertical: 'top', horizontal: 'center' }}
      // Prevents the context menu of the bar, to which React bubbles the event.
      onContextMenu={(event) => event.stopPropagation()}
      slotProps={{ paper: { className: css.popover } }}
    >
      {children}
    </Popover>
  )
}
