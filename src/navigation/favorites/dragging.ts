import { useEffect, useEffectEvent, useState } from 'react'
import { useDrag, useDrop, type XYCoord } from 'react-dnd'
import { useLatest } from '../../lib/useLatest.ts'
import { useEmptyDragPreview } from '../../ui/look/useEmptyDragPreview.ts'
import type { Favorable } from './favoriteTree.ts'

/** What can be dragged into the header's links, and about in them. */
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

/** The name is what one sees of it under way. */
export type DraggedFavorite = Favorable & { name: string }

/** The reference of an element that can be dragged. The browser's own picture of it gives way to its name. */
export function useFavoriteDrag(type: DragType, item: DraggedFavorite, canDrag = true) {
  const latest = useLatest(item)
  const [, drag, preview] = useDrag(() => ({ type, item: () => latest.current, canDrag }), [type, canDrag])
  useEmptyDragPreview(preview)
  return (element: Element | null) => void drag(element)
}

interface DropOptions {
  /** Without it a drop means what lies below. */
  onDrop?: (dragged: DraggedFavorite, pointer: XYCoord) => void
  onHover?: (dragged: DraggedFavorite, pointer: XYCoord) => void
}

/** A place where favourites are dropped; the innermost that takes them counts. */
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

/** Does something when a state has lasted for so many milliseconds. */
export function useAfter(lasts: boolean, delay: number, act: () => void) {
  const onTime = useEffectEvent(act)
  useEffect(() => {
    if (!lasts) return
    const timer = setTimeout(() => onTime(), delay)
    return () => clearTimeout(timer)
  }, [lasts, delay])
}

/** In ms: a link that rests on a folder opens it, and one beside an open folder closes it. */
export const DRAG_HOVER_OPEN_DELAY = 500
export const DRAG_HOVER_CLOSE_DELAY = 150
const DRAG_HOVER_INTENT_DELAY = 100

/** Whether somebody has come to an element with what he drags: not when it appeared below his pointer. */
export function useHoverIntent(isOver: boolean) {
  const [wasFree, setFree] = useState(false)
  useAfter(!isOver && !wasFree, DRAG_HOVER_INTENT_DELAY, () => setFree(true))
  return isOver && wasFree
}
