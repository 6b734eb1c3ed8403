import { createContext, use } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { PositionActions } from './usePositions.ts'

interface PositionsBag {
  actions: PositionActions
  /** Nothing can be changed. */
  disabled: boolean
}

export const PositionsContext = createContext<PositionsBag | undefined>(undefined)

export function usePositionsContext() {
  const bag = use(PositionsContext)
  invariant(bag, 'Positions must stand within their editor.')
  return bag
}
