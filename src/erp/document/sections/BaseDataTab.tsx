import { AddressesSection } from './AddressesSection.tsx'
import { AssignmentSection } from './AssignmentSection.tsx'
import { DescriptionSection } from './DescriptionSection.tsx'
import { PaymentSection } from './PaymentSection.tsx'
import { PerformancePeriodSection } from './PerformancePeriodSection.tsx'

export const BaseDataTab = () => (
  <>
    <DescriptionSection />
    <AssignmentSection />
    <AddressesSection />
    <PaymentSection />
    <PerformancePeriodSection />
  </>
)
