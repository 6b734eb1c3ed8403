/** The documents of the trade that the server calculates while one writes them. A table of them names every one. */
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
