import { useEffect, useEffectEvent, useState } from 'react'
import { useDrag, useDrop, type XYCoord } from '../../lib/dragging.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useEmptyDragPreview } from '../../ui/look/useEmptyDragPreview.ts'
import type { Favorable } from './favoriteTree.ts'

/** The kinds of items that can be dragged into the favourites bar or within it. */
export const FavoriteDrag = {
  LINK: 'link',
  LINKS_FOLDER: 'links-folder',
  FAVORITE_LINK: 'favorite-link',
  FAVORITE_LINKS_FOLDER: 'favorite-links-folder',
} as const
type DragType = (typeof FavoriteDrag)[keyof typeof FavoriteDrag]

const { LINK, FAVORITE_LINK, FAVORITE_LINKS_FOLDER } = FavoriteDrag
export const links: readonly DragType[] = [LINK, FAVORITE_LINK]
export const linksAndFolders: readonly DragType[] = [...links, FAVORITE_LINKS_FOLDER]
export const everything = Object.values(FavoriteDrag)

/** The name is shown during the drag. */
export type DraggedFavorite = Favorable & { name: string }

/** Returns the ref of a draggable element. Its name replaces the browser's drag preview. */
export function useFavoriteDrag(type: DragType, item: DraggedFavorite, canDrag = true) {
  const latest = useLatest(item)
  const [, drag, preview] = useDrag(() => ({ type, item: () => latest.current, canDrag }), [type, canDrag])
  useEmptyDragPreview(preview)
  return (element: Element | null) => void drag(element)
}

interface DropOptions {
  /** Without it, the drop zone below receives the drop. */
  onDrop?: (dragged: DraggedFavorite, pointer: XYCoord) => void
  onHover?: (dragged: DraggedFavorite, pointer: XYCoord) => void
}

/** A drop zone for favourites. The innermost zone that accepts the item receives it. */
export function useFavoriteDrop(accept: readonly DragType[], options: DropOptions) {
  const latest = useLatest(options)
  const hasDrop = !!options.onDrop
  const [state, drop] = useDrop(
    () => ({
      accept: [...accept],
      canDrop: () => hasDrop,
      hover: (dragged: DraggedFavorite, monitor) => {
        if (monitor.isOver({ shallow: true })) latest.current.onHover?.(dragged, monitor.getClientOffset()!)
      },
      drop: (dragged, monitor) => {
        if (!monitor.didDrop()) latest.current.onDrop?.(dragged, monitor.getClientOffset()!)
      },
      collect: (monitor) => ({
        isOver: monitor.isOver({ shallow: true }),
        isUnderWay: accept.some((type) => type === monitor.getItemType()),
      }),
    }),
    [accept, hasDrop],
  )
  return { ...state, drop: (element: Element | null) => void drop(element) }
}

/** Runs `act` after the state has lasted for `delay` ms. */
export function useAfter(lasts: boolean, delay: number, act: () => void) {
  const onTime = useEffectEvent(act)
  useEffect(() => {
    if (!lasts) return
    const timer = setTimeout(() => onTime(), delay)
    return () => clearTimeout(timer)
  }, [lasts, delay])
}

/** In ms. Holding a link over a folder opens it, and moving it outside closes the folder. */
export const DRAG_HOVER_OPEN_DELAY = 500
export const DRAG_HOVER_CLOSE_DELAY = 150
const DRAG_HOVER_INTENT_DELAY = 100

/** Whether the user has moved a dragged item onto an element. False if the element has appeared under the pointer. */
export function useHoverIntent(isOver: boolean) {
  const [wasFree, setFree] = useState(false)
  useAfter(!isOver && !wasFree, DRAG_HOVER_INTENT_DELAY, () => setFree(true))
  return isOver && wasFree
}
