import type { ReactNode } from 'react'
import { Indicator } from '../../ui/look/Indicator.tsx'

/** Replaces the chips with their number if the toolbar has no room for them. */
export function CountBubble({ count, children }: { count: number; children: ReactNode }) {
  return count >= 6 ? <Indicator value={count} variant="secondary" /> : children
}
