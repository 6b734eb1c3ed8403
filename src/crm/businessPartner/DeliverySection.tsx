import { useDataProvider } from '../../data/useDataProvider.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { AdditionalAddressFields } from './AdditionalAddressFields.tsx'
import { customerFields, partnerFields } from './businessPartnerFields.ts'

const { DeliveryKindPickerField } = fieldsOf(partnerFields)
const { TourPickerField } = fieldsOf(customerFields)

export function DeliverySection() {
  const isCustomer = useMask().entity === 'customer'
  // For suppliers the server returns only the id of the delivery kind.
  const { data: kinds } = useDataProvider({
    entity: 'deliveryKind',
    operationName: 'GetDeliveryKinds',
    data: { id: null, text: null, longtext: null },
  })
  const kindOf = (id: number) => kinds.find((kind) => kind.id === id)
  return (
    <FormSection title="MASK.DELIVERY">
      <AdditionalAddressFields purpose="delivery" label="INPUTS.DELIVERY_ADDRESS" />
      <DeliveryKindPickerField
        name="deliveryKindId"
        layout="first"
        text={(id) => kindOf(id)?.text}
        toItem={kindOf}
        fromItem={({ id }) => id}
        empty={0}
      />
      {isCustomer && <TourPickerField name="tour" />}
    </FormSection>
  )
}
