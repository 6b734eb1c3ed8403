import type { ReactNode } from 'react'
import { PrintEntry } from '../report/PrintEntry.tsx'
import { WhereSavable } from './DocumentFrame.tsx'

/** The buttons of the header; the one that saves is handed in. */
export const DocumentActions = ({ children }: { children: ReactNode }) => (
  <>
    <WhereSavable>{children}</WhereSavable>
    <PrintEntry />
  </>
)
