import type { ReactNode } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import css from '../positions/phone.module.css'
import { PrintEntry } from '../report/PrintEntry.tsx'
import { SignatureButton } from '../signature/SignatureField.tsx'
import { WhereSavable } from './DocumentFrame.tsx'
import { useDocumentContext } from './DraftContext.tsx'

/** The buttons in the header. The save button is passed as `children`. */
export function DocumentActions({ children }: { children: ReactNode }) {
  const { kind, holdFoot } = useDocumentContext()
  const isPhone = !useIsScreenFrom('md')
  return (
    <>
      {isPhone && <div ref={holdFoot} className={css.foot} />}
      {kind === 'deliveryNote' && <SignatureButton />}
      <WhereSavable>
        {/* Inside the lock, because printing saves unsaved changes first. */}
        <PrintEntry />
        {children}
      </WhereSavable>
    </>
  )
}
