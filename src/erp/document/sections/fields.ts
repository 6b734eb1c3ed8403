import { fieldsOf } from '../../../masks/record/fieldsOf.ts'
import { headFields } from '../documentKinds.ts'

/** Whatever a kind of document may load. A section shows of it what the kind at hand has. */
export const tradeDocumentFields = fieldsOf({
  ...headFields.offer,
  ...headFields.contract,
  ...headFields.inboundDeliveryNote,
  ...headFields.invoice,
} as const)
