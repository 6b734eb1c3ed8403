import type { ReactNode } from 'react'
import { PrintEntry } from '../report/PrintEntry.tsx'
import { SignatureButton } from '../signature/SignatureField.tsx'
import { WhereSavable } from './DocumentFrame.tsx'
import { useDraftCopy } from './draft.tsx'

/** The buttons in the header. The save button is passed as `children`. */
export const DocumentActions = ({ children }: { children: ReactNode }) => (
  <>
    {useDraftCopy().kind === 'deliveryNote' && <SignatureButton />}
    <WhereSavable>
      {/* Inside the lock, because printing saves unsaved changes first. */}
      <PrintEntry />
      {children}
    </WhereSavable>
  </>
)
