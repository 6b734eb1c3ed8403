/*
 * Lays out the form of a travel receipt: general data, date and assignment, and three rows of
 * costs, with the scanned file in a second column. The field components come from `receiptFields`,
 * and the inputs are tied to the form by their `name`. The status is no input: it is derived from
 * the expense report that the receipt belongs to. The kind of receipt decides whether the travel
 * cost field can be used.
 */
import { useWatch } from 'react-hook-form'
import type { DataFilter } from '../../data/request.ts'
import { travelReceiptState } from '../../data/travel.ts'
import { useT } from '../../i18n/texts.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../masks/mask.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { LedgerAccountPicker } from '../../pickers/LedgerAccountPicker.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { pastDateSections } from '../../ui/fields/dateSections.ts'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { ReceiptFile } from './ReceiptFile.tsx'
import css from './ReceiptTab.module.css'
import { fields, kindFields, receiptFields } from './receiptFields.ts'

/**
 * These components are made from `receiptFields`, so a field has to be declared there before it
 * can be placed here.
 */
const {
  CurrencyPickerField,
  DateField,
  Field,
  LedgerAccountPickerField,
  NumberField,
  PickerField,
  ProjectPickerField,
} = fields

/** Shows the receipt beside the fields, so that the user can copy its values. */
export const ReceiptTab = () => (
  <div className={css.columns}>
    <div>
      <FormSection title="MASK.GENERAL" columns={2}>
        <Field name="description" label="INPUTS.DESCRIPTION" layout="full" />
        <State />
        <PickerField
          name="paymentMethod"
          label="COMMON.PAYMENT_KIND"
          layout="half"
          required
          picker={<SimpleEntityPicker entity="travelExpenseReportPaymentMethod" />}
        />
        <PickerField
          name="receiptKind"
          label="COMMON.DOCUMENT_TYPE"
          layout="half"
          required
          picker={<SimpleEntityPicker entity="travelCostInvoiceKind" data={receiptFields.receiptKind} />}
        />
        <TravelCostField />
      </FormSection>
      <FormSection title="MASK.MISCELLANEOUS" columns={2}>
        <DateField dateSections={pastDateSections} name="date" label="INPUTS.DOCUMENT_DATE" clearable={false} />
        <CurrencyPickerField name="currency" />
        <PickerField
          name="costCenter"
          label="COMMON.COST_CENTER"
          picker={<RecordPicker of="costCenter" />}
          empty={null}
        />
        <ProjectPickerField name="project" />
      </FormSection>
      <FormSection title="SETTINGS.PROJECT_TIME.COSTS" columns={4}>
        <Costs row={1} />
        <Costs row={2} />
        <Costs row={3} />
      </FormSection>
    </div>
    <ReceiptFile />
  </div>
)

/**
 * Reads the report from the mask's data instead of a form field, so typing in the form does not
 * change the status. The input is permanently disabled.
 */
function State() {
  const t = useT()
  const state = travelReceiptState(useMask().data?.travelExpenses)
  return (
    <LabeledInput
      disabled
      className={layoutClass('half')}
      label={t('COMMON.STATUS')}
      value={enumerationText('travelReceiptStatus', state)}
    />
  )
}

/** Only enabled and required for travel costs. */
function TravelCostField() {
  // `compute` reduces the kind to a boolean, so the component renders again when the answer
  // changes and not for each new kind. Without a kind the answer is false, and the field stays
  // disabled and optional.
  const isTravel = useWatch({ name: 'receiptKind', compute: (kind) => kind?.typeOfReceiptType === 'FAHRTKOSTEN' })
  return (
    <PickerField
      name="receiptKindTravelCost"
      label="COMMON.RECEIPT_KIND_TRAVEL_COSTS"
      layout="half"
      disabled={isTravel ? undefined : true}
      required={isTravel}
      picker={<SimpleEntityPicker entity="travelCostInvoiceKindTransportCost" data={kindFields} />}
    />
  )
}

/** The accounts that receipts can be booked on. */
const bookable: DataFilter = [
  { $or: [0, 4, 10].map((kind) => ({ kind: { $eq: kind } })) },
  { disabled: { $eq: false } },
]

/**
 * The row number becomes part of the field names: row 2 edits `amountGross2`, `vat2` and
 * `ledgerAccount2`. The picker works with records but the form holds a bare number, so `toItem`
 * wraps 19 as `{ id: 19, sentence: 19 }`, `fromItem` unwraps it, and `text` shows "19 %". The
 * checks for null and undefined are explicit because 0 is a real rate, which a test for truthiness
 * would show as empty.
 */
const Costs = ({ row }: { row: 1 | 2 | 3 }) => (
  <>
    <NumberField name={`amountGross${row}`} label="COMMON.GROSS" minimumFractionDigits={2} />
    <PickerField
      name={`vat${row}`}
      label="COMMON.VAT"
      layout="half"
      picker={
        <SimpleEntityPicker
          entity="vatRate"
          filterBy="sentence"
          sortBy="sentence"
          sortFixedData
          // A receipt stores the rate itself.
          getItemKey={({ sentence }) => String(sentence)}
          renderItemContent={({ sentence }) => <span>{sentence} %</span>}
        />
      }
      toItem={(sentence) => (sentence === null || sentence === undefined ? null : { id: sentence, sentence })}
      fromItem={({ sentence }) => sentence}
      text={(sentence) => (sentence === null || sentence === undefined ? undefined : `${sentence} %`)}
    />
    <LedgerAccountPickerField
      name={`ledgerAccount${row}`}
      label="BOOKINGS_TABLE.COLUMNS.LEDGER_ACCOUNT"
      layout="wide"
      picker={<LedgerAccountPicker prefilter={bookable} />}
    />
  </>
)
