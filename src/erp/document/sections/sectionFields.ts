import { fieldsOf } from '../../../masks/record/fieldsOf.ts'
import { headFields } from '../documentShapes.ts'

/** The fields of all kinds of documents. Sections only show those that the current kind has. */
export const tradeDocumentFields = fieldsOf({
  ...headFields.offer,
  ...headFields.contract,
  ...headFields.inboundDeliveryNote,
  ...headFields.invoice,
} as const)
