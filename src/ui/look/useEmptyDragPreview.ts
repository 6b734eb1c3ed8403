import { useEffect } from 'react'
import type { ConnectDragPreview } from 'react-dnd'
import { getEmptyImage } from 'react-dnd-html5-backend'

/** Hides the browser's drag preview, because the application draws its own. */
export function useEmptyDragPreview(preview: ConnectDragPreview) {
  useEffect(() => void preview(getEmptyImage(), { captureDraggingState: true }), [preview])
}
