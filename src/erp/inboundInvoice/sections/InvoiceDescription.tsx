import { parseRecordNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { pastDateSections } from '../../../ui/fields/dateSections.ts'
import { fields } from '../invoiceFields.ts'

const { DateField, Field } = fields

export function InvoiceDescription() {
  const t = useT()
  return (
    <FormSection title="MASK.GENERAL">
      <DateField dateSections={pastDateSections} name="receivedDate" label="INPUTS.RECEIVED_DATE" clearable={false} />
      <DateField dateSections={pastDateSections} name="date" label="INPUTS.DATE_OF_INVOICE" clearable={false} />
      <DateField dateSections={pastDateSections} name="bookingDate" label="INPUTS.BOOKING_DATE" clearable={false} />
      <Field
        name="rNumber"
        label="INPUTS.DOCUMENT_NUMBER_INTERNAL"
        layout="half"
        title={t('TOOLTIP.INTERNAL_DOCUMENT')}
        inputMode="numeric"
        // The server assigns a number if the field is empty.
        format={(number) => String(number || '')}
        parse={(text) => parseRecordNumber(text) ?? 0}
      />
      <Field name="rNumberAtSupplier" label="INPUTS.BILL_NUMBER" layout="half" />
      <Field name="reference" label="INPUTS.REFERENCE" layout="half" />
      <Field name="note" label="INPUTS.NOTE" layout="wide" multilineWithDynamicHeight />
    </FormSection>
  )
}
