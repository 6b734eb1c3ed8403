import { useEffect } from 'react'
import type { ConnectDragPreview } from 'react-dnd'
import { getEmptyImage } from 'react-dnd-html5-backend'

/** For what the drag layer of the application draws: the browser shows nothing of its own. */
export function useEmptyDragPreview(preview: ConnectDragPreview) {
  useEffect(() => void preview(getEmptyImage(), { captureDraggingState: true }), [preview])
}
