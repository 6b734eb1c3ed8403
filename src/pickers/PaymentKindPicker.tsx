import { t } from '../i18n/texts.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

const paymentKindFields = {
  disentangleAutomatically: null,
  disentangleAutomaticallyAccount: null,
  fibuReferencenumber: null,
  longtext: null,
  ledgerAccountId: null,
  skonto2Percent: null,
  skonto2DurationDays: null,
  skonto1Percent: null,
  skonto1DurationDays: null,
  paymentTarget: null,
}

/** The entry for records without their own kind of payment. */
export const generalTerms = () => ({ id: 0, note: t('PAYMENT_KIND.TERMS_OF_PAYMENT') })

export function PaymentKindPicker({ data, ...picker }: PickerProps) {
  return (
    <SimpleEntityPicker
      {...picker}
      entity="paymentKind"
      operationName="GetPaymentKinds"
      data={{ ...paymentKindFields, ...data }}
      filterBy="note"
      first={generalTerms()}
    />
  )
}
