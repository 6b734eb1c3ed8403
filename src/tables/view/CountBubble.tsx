import type { ReactNode } from 'react'
import { Indicator } from '../../ui/look/Indicator.tsx'

export const hasRoomFor = (chips: number) => chips < 6

/** Replaces the chips with their number if the toolbar has no room for them. */
export function CountBubble({ count, children }: { count: number; children: ReactNode }) {
  return hasRoomFor(count) ? children : <Indicator value={count} variant="secondary" />
}
