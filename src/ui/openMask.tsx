import { createContext, type ReactNode, use } from 'react'
import { invariant } from '../lib/invariant.ts'
import type { OnOpenMask } from './screens.tsx'

/** The id segment of a path, and the id of a form, while a record is being created. */
export const NEW_RECORD_ID = 'new'

const OpenMaskContext = createContext<{ onOpenMask: OnOpenMask } | null>(null)

/** Says how lists and previews below it open the form of a record. Hand in a constant or memoised hook. */
export function OpenMaskProvider({ onOpenMask, children }: { onOpenMask: OnOpenMask; children: ReactNode }) {
  return <OpenMaskContext value={{ onOpenMask }}>{children}</OpenMaskContext>
}

export function useOpenMask() {
  const value = use(OpenMaskContext)
  invariant(value, 'context is null. Make sure you wrapped your component with <OpenMaskProvider />')
  return value
}
