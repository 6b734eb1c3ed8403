import type { DragEvent } from 'react'

const claimed = new WeakSet<Event>()

/**
 * Claims dragged files for one drop zone. In nested zones the innermost one gets the event first: only the first call
 * returns true.
 */
export function claimFiles({ dataTransfer, nativeEvent }: DragEvent) {
  if (!dataTransfer.types.includes('Files') || claimed.has(nativeEvent)) return false
  claimed.add(nativeEvent)
  return true
}
