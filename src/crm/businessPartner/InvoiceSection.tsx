import { useWatch } from 'react-hook-form'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { AdditionalAddressFields } from './AdditionalAddressFields.tsx'
import { customerFields } from './businessPartnerFields.ts'

const { Field, EInvoiceFormatPickerField, InvoiceFormPickerField } = fieldsOf(customerFields)

export function InvoiceSection() {
  const isElectronic = useWatch({ name: 'invoiceForm' }) === 'ELEKTRONISCH'
  return (
    <FormSection title="COMMON.INVOICE">
      <AdditionalAddressFields purpose="invoice" label="INPUTS.INVOICE_ADDRESS" />
      <InvoiceFormPickerField name="invoiceForm" layout="first" />
      {isElectronic && (
        <>
          <EInvoiceFormatPickerField name="eInvoiceFormat" />
          <Field name="invoiceEMailAddress" label="INPUTS.EMAIL_FOR_INVOICES" layout="wide" inputMode="email" />
        </>
      )}
    </FormSection>
  )
}
