import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { OutOfSight } from '../../masks/frame/OutOfSight.tsx'
import { useMask } from '../../masks/mask.tsx'
import { BankDetailsSection } from './BankDetailsSection.tsx'
import { CustomerIndividualPricesTable } from './CustomerIndividualPricesTable.tsx'
import { DeliverySection } from './DeliverySection.tsx'
import { DunningSection } from './DunningSection.tsx'
import { ErpMiscellaneousSection } from './ErpMiscellaneousSection.tsx'
import { InvoiceSection } from './InvoiceSection.tsx'
import { PaymentTermsSection } from './PaymentTermsSection.tsx'
import { PriceAndTaxSection } from './PriceAndTaxSection.tsx'
import { PurchasePricesTable } from './PurchasePricesTable.tsx'

export function BusinessPartnerErpTab() {
  const isCustomer = useMask().entity === 'customer'
  const { isInaccessible } = useInaccessibleFields()
  return (
    <>
      <PriceAndTaxSection />
      <PaymentTermsSection />
      <OutOfSight>
        {isCustomer && <InvoiceSection />}
        <DeliverySection />
        {isCustomer && <DunningSection />}
        <ErpMiscellaneousSection />
        {isCustomer && <CustomerIndividualPricesTable />}
        {!isCustomer && !isInaccessible('supplier', 'purchasePriceList') && <PurchasePricesTable />}
        <BankDetailsSection />
      </OutOfSight>
    </>
  )
}
