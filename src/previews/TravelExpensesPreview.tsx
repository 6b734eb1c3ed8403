/*
 * Shows a travel expense report as locked cards and, below them, a table of its receipts.
 * PreviewForm gets one field shape that includes the receipts, so the table reads its rows from
 * the form and needs no query of its own. The status is not a stored field here but derived from
 * two others. The table stands outside the lock and opens receipts in their own form if the user
 * has the right to edit them.
 */
import { useWatch } from 'react-hook-form'
import { usePermissions } from '../data/permissions.ts'
import { travelReceiptState } from '../data/travel.ts'
import { formatNumber } from '../i18n/numbers.ts'
import { MaskLockProvider } from '../masks/frame/MaskLockProvider.tsx'
import { InfoCard, InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectOnly } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import { enumerationText } from '../pickers/enumerations.tsx'
import type { Column, ListCard } from '../tables/columns.ts'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { dayText, PreviewTable, person, personText } from './parts.tsx'

const named = { id: null, name: null } as const
/**
 * The receipts carry what the table columns and the card below refer to by path, such as
 * receiptKind.name. A new column needs its field here as well.
 */
const fields = {
  id: null,
  note: null,
  user: person,
  closedByuserid: null,
  insertionREDate: null,
  travelStart: null,
  travelEnd: null,
  travelPurpose: null,
  city: null,
  ...partnerWithContact,
  ...projectOnly,
  payoutAmount: null,
  receipts: [{ id: null, date: null, description: null, receiptKind: named, expenditure: null, currency: named }],
} as const satisfies DataShape<'travelExpenses'>

const { BusinessPartnerPickerField, ContactPickerField, ProjectPickerField, InfoField } = fieldsOf(fields)

/** A travel expense report with its receipts. Read-only, because reports are edited in another program. */
export const TravelExpensesPreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="note" isTitleFixed>
    <MaskLockProvider forceLock>
      <InfoCards hasLongNames>
        <InfoField name="user" label="COMMON.USER" text={personText} />
        <State />
        <InfoField name="travelStart" label="COMMON.TRAVEL_START" text={dayText} />
        <InfoField name="travelEnd" label="COMMON.TRAVEL_END" text={dayText} />
        <InfoField name="travelPurpose" label="COMMON.TRAVEL_PURPOSE" />
        <InfoField name="city" label="COMMON.CITY" />
        <BusinessPartnerPickerField name="businessPartner" layout="full" label="COMMON.SUBMITTER" />
        <ContactPickerField name="contact" />
        <ProjectPickerField name="project" layout="full" />
        <InfoField name="payoutAmount" label="COMMON.GROSS" text={(amount) => formatNumber(amount, { minimum: 2 })} />
      </InfoCards>
    </MaskLockProvider>
    <Receipts />
  </PreviewForm>
)

function State() {
  const [closedByuserid, insertionREDate] = useWatch({ name: ['closedByuserid', 'insertionREDate'] })
  // Undefined and null differ here: null is a real value, such as a report that nobody has closed,
  // and still leads to a status. Undefined means there is no common value, so the card gets
  // undefined instead of a status that might be wrong.
  const isCommon = closedByuserid !== undefined && insertionREDate !== undefined
  const state = travelReceiptState({ closedByuserid, insertionREDate })
  return (
    <InfoCard label="COMMON.STATUS">{isCommon ? enumerationText('travelReceiptStatus', state) : undefined}</InfoCard>
  )
}

/** A click opens the form of the receipt, which shows the scan. */
function Receipts() {
  const receipts = useWatch({ name: 'receipts' })
  const { handler: openMask } = useOpenMask()
  // Without this right the table gets no onOpen handler, and the rows are for reading only.
  const mayOpen = usePermissions().untypedPermissions('travelReceipts').canEdit()
  const open = (id: number) => openMask({ entity: 'travelReceipts', id })
  const table = { columns, card, rows: receipts, order: 'date' }
  // Nothing is rendered until the form has a receipts value. An empty list still reaches the
  // table, since an empty array is truthy.
  return receipts && <PreviewTable {...table} onOpen={mayOpen ? open : undefined} />
}

/**
 * The same receipt data arranged as a card instead of columns. It has to use paths that exist in
 * the receipts shape.
 */
const card: ListCard = { title: 'description', second: ['receiptKind.name'], above: 'expenditure', below: ['date'] }
/**
 * The amount column takes its currency from the same row, so receipts in different currencies can
 * stand in one table.
 */
const columns: readonly Column[] = [
  { id: 'date', title: 'COMMON.DATE', width: 84, cell: 'Date' },
  { id: 'description', title: 'COMMON.DESCRIPTION', width: 154 },
  { id: 'receiptKind.name', title: 'COMMON.DOCUMENT_TYPE', width: 112 },
  { id: 'expenditure', title: 'COMMON.GROSS', width: 84, cell: { type: 'Currency', currencyField: 'currency.name' } },
]
