import type { DragEvent } from 'react'

const claimed = new WeakSet<Event>()

/** Where places for files lie within one another the innermost takes them: true for the first who asks. */
export function claimFiles({ dataTransfer, nativeEvent }: DragEvent) {
  if (!dataTransfer.types.includes('Files') || claimed.has(nativeEvent)) return false
  claimed.add(nativeEvent)
  return true
}
