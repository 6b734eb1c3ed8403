import { useParams } from 'react-router'
import { TenantNavigate } from '../../core/tenant.tsx'
import { StackProvider } from '../../ui/stack/StackProvider.tsx'
import { PdfEditorPage } from './PdfEditorPage.tsx'
import { canHoldPdf } from './pdfTarget.ts'

/** A stored PDF by its address. There is nothing to go back to: it stays after saving. */
export function PdfEditorRoute() {
  const { entityType, entityId, docId } = useParams()
  if (!canHoldPdf(entityType)) return <TenantNavigate to="/more" replace />
  return (
    <StackProvider>
      <PdfEditorPage entityType={entityType} entityId={Number(entityId)} docId={Number(docId)} />
    </StackProvider>
  )
}
