import type { ReactNode } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { Indicator } from '../../ui/look/Indicator.tsx'

/** Replaces the chips with their number if the toolbar has no room for them. */
export function CountBubble({ count, children }: { count: number; children: ReactNode }) {
  const isWide = useIsScreenFrom('xl')
  return count >= (isWide ? 6 : 3) ? <Indicator value={count} variant="secondary" /> : children
}
