import { parseRecordNumber } from '../../../i18n/numbers.ts'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { useMask } from '../../../masks/mask.tsx'
import { recordKinds } from '../../../model/kinds.ts'
import { comingDateSections, pastDateSections } from '../../../ui/fields/dateSections.ts'
import { InputGroup, InputGroupItem } from '../../../ui/fields/InputGroup.tsx'
import { useDocumentContext } from '../DraftContext.tsx'
import { DocumentStatusField, InvoiceStatusField } from './StatusFields.tsx'
import { tradeDocumentFields } from './sectionFields.ts'

const { Field, DateField } = tradeDocumentFields

export function TradeDocumentDescription() {
  const { kind } = useDocumentContext()
  const { isCreateMode } = useMask()
  const { number, date } = recordKinds[kind]
  return (
    <FormSection title="MASK.DESCRIPTION">
      <Field name="note" label="COMMON.NOTE" layout="tall" multiline />
      <Field
        name={number as 'number'}
        label={isCreateMode ? 'INPUTS.NUMBER_AUTO' : 'INPUTS.NUMBER'}
        layout="half"
        inputMode="numeric"
        // The server assigns a number if the field is empty.
        parse={(text) => parseRecordNumber(text) ?? null}
      />
      {kind === 'invoice' ? <InvoiceStatusField /> : <DocumentStatusField />}
      {kind === 'inboundDeliveryNote' && (
        <>
          <Field name="deliveryNoteNumber" label="INPUTS.DELIVERY_RECEIPT_NUMBER" />
          <InputGroup>
            <InputGroupItem>
              <DateField dateSections={pastDateSections} name="date" label="INPUTS.DATE" clearable={false} />
            </InputGroupItem>
            <InputGroupItem>
              <DateField dateSections={pastDateSections} name="deliveryDate" label="INPUTS.DELIVERY_DATE" />
            </InputGroupItem>
          </InputGroup>
        </>
      )}
      {kind !== 'inboundDeliveryNote' && kind !== 'invoice' && (
        <>
          <DateField dateSections={pastDateSections} name={date as 'date'} label="INPUTS.DATE" clearable={false} />
          <InputGroup>
            <InputGroupItem>
              <DateField
                dateSections={comingDateSections}
                name="contractStartDate"
                label="INPUTS.PLANNED_DATE_OF_DELIVERY"
              />
            </InputGroupItem>
            <InputGroupItem>
              <DateField
                dateSections={pastDateSections}
                name="outgoingDeliveryDate"
                label="INPUTS.FACT_DATE_OF_DELIVERY"
              />
            </InputGroupItem>
          </InputGroup>
        </>
      )}
    </FormSection>
  )
}
