import { useWatch } from 'react-hook-form'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { InputGroup, InputGroupItem } from '../../ui/fields/InputGroup.tsx'
import { customerFields, partnerFields } from './businessPartnerFields.ts'
import { DaysField } from './DaysField.tsx'

const { NumberField, PaymentKindPickerField } = fieldsOf(partnerFields)
const { SupplierPickerField, PartialInvoiceLogicPickerField } = fieldsOf(customerFields)

export function PaymentTermsSection() {
  const isCustomer = useMask().entity === 'customer'
  return (
    <FormSection title="MASK.TERMS_OF_PAYMENT">
      <PaymentKindPickerField name="paymentKind" layout="wide" />
      {isCustomer && <PartialInvoiceLogicPickerField name="partialInvoiceLogic" />}
      <DaysField name="paymentDeadline" label="INPUTS.NET_PAYMENT_DUE_AFTER" />
      {!isCustomer && <DaysField name="dunningTolerance" label="INPUTS.DUNNING_TOLERANCE" />}
      <CashDiscount days="skontoDurationDays" percent="skonto" label="INPUTS.DISCOUNT" />
      <CashDiscount days="skonto2DurationDays" percent="skonto2" label="INPUTS.DISCOUNT_2" />
      {isCustomer && <CommissionFields />}
    </FormSection>
  )
}

interface CashDiscountProps {
  days: 'skontoDurationDays' | 'skonto2DurationDays'
  percent: 'skonto' | 'skonto2'
  label: 'INPUTS.DISCOUNT' | 'INPUTS.DISCOUNT_2'
}

const CashDiscount = ({ days, percent, label }: CashDiscountProps) => (
  <div className={layoutClass('wide')}>
    <InputGroup>
      <InputGroupItem>
        <DaysField name={days} label={label} />
      </InputGroupItem>
      <InputGroupItem>
        <NumberField name={percent} label="INPUTS.DISCOUNT_VALUE" unit="%" empty={0} />
      </InputGroupItem>
    </InputGroup>
  </div>
)

function CommissionFields() {
  const hasCommissioner = useWatch({ name: 'commisionar', compute: (supplier) => !!supplier })
  return (
    <>
      <SupplierPickerField name="commisionar" label="INPUTS.COMISSIONER" layout="wide" />
      {hasCommissioner && <NumberField name="commission" label="INPUTS.COMMISSION" unit="%" empty={0} />}
    </>
  )
}
