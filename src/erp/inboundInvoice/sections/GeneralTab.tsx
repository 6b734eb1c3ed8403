import { BookingsSection } from '../bookings/BookingsSection.tsx'
import { ApprovalSection } from './ApprovalSection.tsx'
import css from './GeneralTab.module.css'
import { InvoiceDescription } from './InvoiceDescription.tsx'
import { LinkPreDocumentsSection } from './LinkPreDocumentsSection.tsx'
import { ReceiptSection } from './ReceiptSection.tsx'
import { VendorAndCurrencySection } from './VendorAndCurrencySection.tsx'

/** The receipt is above the bookings, or on wide screens beside all sections, where it does not scroll. */
export const GeneralTab = () => (
  <div className={css.tab} data-fills>
    <div className={css.sections}>
      <div className={css.head}>
        <InvoiceDescription />
        <VendorAndCurrencySection />
        <ApprovalSection />
        <LinkPreDocumentsSection />
      </div>
      <ReceiptSection className={css.receipt!} />
      <BookingsSection />
    </div>
  </div>
)
