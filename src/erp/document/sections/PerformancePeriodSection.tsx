import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { comingDateSections } from '../../../ui/fields/dateSections.ts'
import { InputGroup, InputGroupItem } from '../../../ui/fields/InputGroup.tsx'
import { useDocumentContext } from '../DraftContext.tsx'
import { tradeDocumentFields } from './sectionFields.ts'
import { useHas } from './useHas.ts'

const { DateField } = tradeDocumentFields

export function PerformancePeriodSection() {
  const has = useHas()
  const { kind } = useDocumentContext()
  const isPlanned = !['deliveryNote', 'inboundDeliveryNote', 'invoice'].includes(kind)
  return (
    <FormSection title="MASK.PERFORMANCE_PERIOD">
      <InputGroup>
        <InputGroupItem>
          <DateField
            dateSections={isPlanned ? comingDateSections : undefined}
            name="serviceStartDate"
            label="INPUTS.START_OF_SERVICE"
          />
        </InputGroupItem>
        <InputGroupItem>
          <DateField name="serviceEndDate" start="serviceStartDate" label="INPUTS.END_OF_SERVICE" />
        </InputGroupItem>
      </InputGroup>
      {has('dispositionStart') && (
        <InputGroup>
          <InputGroupItem>
            <DateField dateSections={comingDateSections} name="dispositionStart" label="INPUTS.DISPO_START" />
          </InputGroupItem>
          <InputGroupItem>
            <DateField name="dispositionEnd" start="dispositionStart" label="INPUTS.DISPO_END" />
          </InputGroupItem>
        </InputGroup>
      )}
      {has('validUntilDate') && (
        <DateField dateSections={comingDateSections} name="validUntilDate" label="INPUTS.DATE_OF_EXPIRY" />
      )}
    </FormSection>
  )
}
