/**
 * The trade documents that the server calculates during editing. A table keyed by this type must contain every kind.
 */
export const documentKinds = [
  'calculation',
  'offer',
  'contract',
  'order',
  'demand',
  'deliveryNote',
  'inboundDeliveryNote',
  'invoice',
] as const
export type DocumentKind = (typeof documentKinds)[number]
