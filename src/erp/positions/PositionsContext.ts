/*
 * Carries the actions and the lock of the editor to components below it, such as the toolbar,
 * without props.
 */
import { createContext } from 'react'
import { useRequired } from '../../lib/useRequired.ts'
import type { PositionActions } from './usePositions.ts'

interface PositionsBag {
  actions: PositionActions
  disabled: boolean
}

export const PositionsContext = createContext<PositionsBag | undefined>(undefined)

export const usePositionsContext = () => useRequired(PositionsContext, 'Positions must stand within their editor.')
