import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { customerFields, partnerFields, supplierFields } from './businessPartnerFields.ts'

const { Field, CheckField, CurrencyPickerField, TaxGroupPickerField } = fieldsOf(partnerFields)
const { NumberField, PriceGroupPickerField } = fieldsOf(customerFields)
const { LedgerAccountPickerField } = fieldsOf(supplierFields)

export function PriceAndTaxSection() {
  const isCustomer = useMask().entity === 'customer'
  return (
    <FormSection title="MASK.PRICE_AND_TAX">
      <CurrencyPickerField name="currency" />
      <TaxGroupPickerField name="taxGroup" />
      {isCustomer ? (
        <>
          <PriceGroupPickerField name="priceGroup" layout="wide" />
          <NumberField name="creditLimit" label="INPUTS.CREDIT_LIMIT" unit="€" minimumFractionDigits={2} empty={0} />
          <NumberField name="discountProposal" label="INPUTS.DISCOUNT_PROPOSAL" unit="%" empty={0} />
          <NumberField name="discount2" label="INPUTS.DISCOUNT_ANNUAL_RENT" unit="%" empty={0} />
        </>
      ) : (
        <LedgerAccountPickerField name="defaultAccount" layout="wide" />
      )}
      <Field name="firmSign" label="INPUTS.GROUP_INDICATOR" layout="first" />
      <Field name="vatId" label="INPUTS.VAT_ID" />
      <CheckField name="isGrossInvoice" label="INPUTS.NO_VAT" />
      <CheckField name="dontConsiderIntrastat" label="INPUTS.INTRASTAT" on={0} off={1} />
    </FormSection>
  )
}
