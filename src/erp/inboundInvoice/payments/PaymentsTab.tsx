/*
 * Lays out the payments tab: facts about the invoice and the booking assistant on top, the table
 * of payments below. The parts pass no props to each other but work on the same form values, so an
 * amount edited in the table also changes the rest shown in the header.
 */
import { useWatch } from 'react-hook-form'
import { formatDateTime } from '../../../i18n/dates.ts'
import { formatNumber, MOST_DECIMALS } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { InfoCard, InfoCards } from '../../../masks/preview/InfoCards.tsx'
import { PaymentBookingAssistant } from './PaymentBookingAssistant.tsx'
import { PaymentsTable } from './PaymentsTable.tsx'
import css from './payments.module.css'
import { nameOfInvoice, useRest } from './payments.ts'

export const PaymentsTab = () => (
  <>
    <div className={css.top}>
      <PaymentsMaskHeader />
      <PaymentBookingAssistant />
    </div>
    <PaymentsTable />
  </>
)

/** Supplier, amounts and due dates of the invoice. */
function PaymentsMaskHeader() {
  const t = useT()
  // Without a name, this watches all form values, so the header renders again on every change.
  const invoice = useWatch()
  const { supplier, currency, course, grossAmount } = invoice
  // Counts unsaved rows too: with 100 open in the stored invoice, a new row of 30 makes this 70.
  const open = useRest()
  // An invoice without a currency name counts as one in euros and gets no extra cards.
  const isForeign = currency?.name && currency.name !== 'EUR'
  // The attribute is present for any amount other than 0, also for a negative one. Undefined makes
  // React leave it out.
  const rest = (amount: number) => <span data-open={amount ? '' : undefined}>{formatNumber(amount)}</span>
  // Foreign amounts are the euro amounts times the course: 100 at a course of 1.1 is shown as 110.
  return (
    <div className={css.facts}>
      <InfoCards>
        <InfoCard label="COMMON.INBOUNDINVOICE">{nameOfInvoice(invoice)}</InfoCard>
        <InfoCard label={{ text: `${t('COMMON.SUPPLIER')} ${supplier?.number ?? ''}` }}>
          {supplier && (
            <>
              {supplier.name}
              <br />
              {supplier.street}
              <br />
              {supplier.postalCode} {supplier.city}
            </>
          )}
        </InfoCard>
        <InfoCard label="COMMON.DATE">{formatDateTime(invoice.date, 'DATE_SIMPLE_2YEAR')}</InfoCard>
        <InfoCard label="COMMON.INBOUND_INVOICE.DUE">{formatDateTime(invoice.dueDate, 'DATE_SIMPLE_2YEAR')}</InfoCard>
        <InfoCard label="COMMON.GROSS">{formatNumber(grossAmount)}</InfoCard>
        <InfoCard label={{ text: 'Rest' }}>{rest(open)}</InfoCard>
        {isForeign && (
          <>
            <InfoCard label={{ text: `${t('COMMON.GROSS')} [${currency.name}]` }}>
              {formatNumber(grossAmount * course)}
            </InfoCard>
            <InfoCard label={{ text: `Rest [${currency.name}]` }}>{rest(open * course)}</InfoCard>
            <InfoCard label="COMMON.ERP.FACTOR">
              {formatNumber(course, { minimum: 0, maximum: MOST_DECIMALS })}
            </InfoCard>
          </>
        )}
      </InfoCards>
    </div>
  )
}
