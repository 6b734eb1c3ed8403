import { AddressesSection } from './AddressesSection.tsx'
import { AssignmentSection } from './AssignmentSection.tsx'
import { PaymentSection } from './PaymentSection.tsx'
import { PerformancePeriodSection } from './PerformancePeriodSection.tsx'
import { TradeDocumentDescription } from './TradeDocumentDescription.tsx'

export const BaseDataTab = () => (
  <>
    <TradeDocumentDescription />
    <AssignmentSection />
    <AddressesSection />
    <PaymentSection />
    <PerformancePeriodSection />
  </>
)
