/*
 * Shows a travel receipt with its scan on top and its details in cards. PreviewForm gets the
 * receipt record definition and the field shape, and the scan, the amount and the cards read from
 * that form. Submitter and status belong to the linked expense report, so two cards use the same
 * travelExpenses field with different text functions.
 */
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../data/request.ts'
import { travelReceiptState } from '../data/travel.ts'
import { currencyLabel, formatNumber } from '../i18n/numbers.ts'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { InfoCard, InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { projectOnly } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { enumerationText } from '../pickers/enumerations.tsx'
import { travelReceiptRecord } from '../records/travelReceipt.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { dayText } from './parts.tsx'

const named = { id: null, name: null } as const
/**
 * The report brings closedByuserid and insertionREDate along because the status is computed from
 * them. The name of the submitter is read directly from data, without a supplier level in the
 * path.
 */
const fields = {
  id: null,
  description: null,
  file: [{ id: null, fileInfos }],
  ...projectOnly,
  date: null,
  expenditure: null,
  currency: named,
  receiptKind: named,
  paymentMethod: named,
  travelExpenses: {
    id: null,
    closedByuserid: null,
    insertionREDate: null,
    businessPartner: { id: null, data: { supplier: named } },
  },
} as const satisfies DataShape<'travelReceipts'>

const { ProjectPickerField, InfoField } = fieldsOf(fields)

/** The scanned receipt above its fields. */
export const TravelReceiptPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={travelReceiptRecord} fields={fields} title="description">
    <Receipt />
    <InfoCards hasLongNames>
      <InfoField name="description" label="INPUTS.DESCRIPTION" />
      <ProjectPickerField name="project" layout="full" />
      <InfoField
        name="travelExpenses"
        label="COMMON.SUBMITTER"
        text={(report) => report?.businessPartner?.data?.name}
      />
      <InfoField name="date" label="INPUTS.DOCUMENT_DATE" text={dayText} />
      <InfoField name="receiptKind" label="COMMON.DOCUMENT_TYPE" text={nameOf} />
      <InfoField
        name="travelExpenses"
        label="COMMON.STATUS"
        text={(report) => enumerationText('travelReceiptStatus', travelReceiptState(report))}
      />
      <InfoField name="paymentMethod" label="COMMON.PAYMENT_KIND" text={nameOf} />
      <Amount />
    </InfoCards>
  </PreviewForm>
)

/**
 * Gives undefined for a missing record, so receipts without a kind or payment method do not cause
 * an error.
 */
const nameOf = (record: AnyRecord | null) => record?.name

function Receipt() {
  // The id is watched merely to tell whether one receipt is shown. A receipt without files still
  // gets the file view, with an empty list.
  const [id, files] = useWatch({ name: ['id', 'file'] }) as [unknown, StoredFile[] | null | undefined]
  // Hidden if several receipts are selected.
  return id !== undefined && <StoredFiles files={files ?? []} />
}

function Amount() {
  // The type check lets an amount of 0 through, which a truthiness check would drop. Anything
  // else, such as null or undefined, goes to the card unchanged and without a currency.
  const [expenditure, currency] = useWatch({ name: ['expenditure', 'currency'] })
  return (
    <InfoCard label="COMMON.GROSS">
      {typeof expenditure === 'number' ? `${formatNumber(expenditure)} ${currencyLabel(currency)}` : expenditure}
    </InfoCard>
  )
}
