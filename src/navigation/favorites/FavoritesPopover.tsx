import type { ReactNode } from 'react'
import { Popover } from '../../ui/layers/Popover.tsx'
import { DRAG_HOVER_CLOSE_DELAY, linksAndFolders, useAfter, useFavoriteDrop } from './dragging.ts'
import css from './favorites.module.css'

interface Props {
  anchorEl: HTMLElement | null
  onClose: () => void
  children: ReactNode
}

/** Opens over the item of the bar to which it belongs, and frees the bar for whoever drags something out of it. */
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
      // The menu of the bar is not meant.
      onContextMenu={(event) => event.stopPropagation()}
      slotProps={{ paper: { className: css.popover } }}
    >
      {children}
    </Popover>
  )
}
