import { fileInfos } from '../../masks/files/StoredFiles.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { DataShape, Known } from '../../model/fields.ts'

const user = { id: null, displayName: null } as const
const numbered = { id: null, number: null, name: null } as const

/** Only lets the compiler check the field names. */
const shape = <const S extends DataShape<'inboundInvoice'>>(fields: S & Known<'inboundInvoice', S>) => fields

/** The fields that the form loads, and that the server returns after every change of the draft. */
export const invoiceFields = shape({
  note: null,
  reference: null,
  rNumber: null,
  rNumberAtSupplier: null,
  receivedDate: null,
  date: null,
  bookingDate: null,
  dueDate: null,
  plannedDeliveryDate: null,
  deliveryDate: null,
  updateTime: null,
  supplier: { ...numbered, website: null, standardAccount: null },
  businessPartnerId: null,
  bankDetails: { id: null, name: null, bic: null, iban: null },
  bankDetailsId: null,
  currency: { id: null, name: null },
  currencyId: null,
  paymentKind: { id: null, note: null },
  paymentId: null,
  paymentTermDays: null,
  rAmount: null,
  paid: null,
  payedSum: null,
  skontoDurationDays: null,
  skontoDate: null,
  skontoPercent: null,
  skonto2DurationDays: null,
  skonto2Date: null,
  skonto2: null,
  approvalByUser: user,
  approvedByUserId: null,
  releaseUser: user,
  releaseUserId: null,
  blockedByUser: user,
  lockUserCode: null,
  belegList: [{ id: null, name: null, fileInfos: { ...fileInfos, fileSize: null } }],
})

export const linkedDocument = { id: null, date: null, number: null, note: null } as const

/** The linked orders and delivery notes. Only the form changes them, so answers to later changes do not load them. */
export const linkedDocuments = shape({ order: [linkedDocument], inboundDeliveryNote: [linkedDocument] })

export const bookingFields = {
  id: null,
  konto: numbered,
  costCenter: numbered,
  project: numbered,
  costGroup: { id: null, name: null },
  note: null,
  taxKey: null,
  valueNet: null,
  vat: null,
  vatAmount: null,
  proportionDM: null,
} as const

export const invoiceFormFields = { ...invoiceFields, ...linkedDocuments } as const
export const fields = fieldsOf(invoiceFormFields)
