import type { ReactNode } from 'react'
import { PrintEntry } from '../report/PrintEntry.tsx'
import { SignatureButton } from '../signature/SignatureField.tsx'
import { WhereSavable } from './DocumentFrame.tsx'
import { useDraftCopy } from './draft.tsx'

/** The buttons of the header; the one that saves is handed in. */
export const DocumentActions = ({ children }: { children: ReactNode }) => (
  <>
    {useDraftCopy().kind === 'deliveryNote' && <SignatureButton />}
    <WhereSavable>
      {children}
      {/* What has changed is saved before it is printed. */}
      <PrintEntry />
    </WhereSavable>
  </>
)
