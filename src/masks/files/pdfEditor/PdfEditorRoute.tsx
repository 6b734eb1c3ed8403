import { useReducer } from 'react'
import { useParams } from 'react-router'
import { TenantNavigate } from '../../../core/tenant.tsx'
import { StackProvider } from '../../../ui/stack/StackProvider.tsx'
import { PdfEditorPage } from './PdfEditorPage.tsx'
import { canHoldPdf } from './pdfTarget.ts'

/** Shows a stored PDF by its address. There is no previous page, so closing the editor starts it again. */
export function PdfEditorRoute() {
  const { entityType, entityId, docId } = useParams()
  const [visit, beginAnew] = useReducer((visit: number) => visit + 1, 0)
  if (!canHoldPdf(entityType)) return <TenantNavigate to="/more" replace />
  return (
    <StackProvider key={visit} onClose={beginAnew}>
      <PdfEditorPage entityType={entityType} entityId={Number(entityId)} docId={Number(docId)} />
    </StackProvider>
  )
}
