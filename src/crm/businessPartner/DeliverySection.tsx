import { FormSection } from '../../masks/FormSection.tsx'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { useMask } from '../../masks/mask.tsx'
import { AdditionalAddressFields } from './AdditionalAddressFields.tsx'

const { DeliveryKindPickerField, TourPickerField } = fieldsOf<'customer'>()

export function DeliverySection() {
  const isCustomer = useMask().entity === 'customer'
  return (
    <FormSection title="MASK.DELIVERY">
      <AdditionalAddressFields purpose="delivery" label="INPUTS.DELIVERY_ADDRESS" />
      <DeliveryKindPickerField name="deliveryKind" layout="first" />
      {isCustomer && <TourPickerField name="tour" />}
    </FormSection>
  )
}
