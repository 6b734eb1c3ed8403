/*
 * Declares the data of a travel receipt, from which the form, its field components and the travel
 * cost picker take their shape.
 */
import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'

const named = { id: null, name: null } as const
const account = { id: null, name: null, number: null } as const
/**
 * The accounts are plain values here, since a kind holds account numbers, while a receipt holds
 * account records. `bookingOf` translates between them.
 */
export const kindFields = {
  id: null,
  name: null,
  ledgerAccount1: null,
  ledgerAccount2: null,
  ledgerAccount3: null,
  vat1: null,
  vat2: null,
  vat3: null,
} as const

/**
 * `ReceiptTab` and `booking.ts` compose names such as `vat2` from the row number, so renaming a
 * numbered field here breaks them without a matching change there.
 */
export const receiptFields = {
  id: null,
  description: null,
  note: null,
  date: null,
  userId: null,
  paymentMethod: named,
  paymentKind: null,
  receiptKind: { ...kindFields, typeOfReceiptType: null },
  receiptKindId: null,
  receiptKindTravelCost: kindFields,
  receiptKindTravelCostId: null,
  costCenter: named,
  costCenterId: null,
  currency: named,
  currencyId: null,
  course: null,
  project: { id: null, name: null, number: null },
  projectId: null,
  amountGross1: null,
  amountGross2: null,
  amountGross3: null,
  vat1: null,
  vat2: null,
  vat3: null,
  ledgerAccount1: account,
  ledgerAccount2: account,
  ledgerAccount3: account,
  ledgerAccountId: null,
  ledgerAccount2Id: null,
  ledgerAccount3Id: null,
  travelExpenses: { id: null, closedByuserid: null, insertionREDate: null, businessPartnerId: null },
  file: [{ id: null, localFilename: null, fileInfos: attachment.fileInfos }],
} as const

export const fields = fieldsOf(receiptFields)
