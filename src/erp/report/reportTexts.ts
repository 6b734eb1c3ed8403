import type { AnyRecord } from '../../data/request.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'

/** Printed texts as [German, English]. They follow the document's language, not the user's. */
const texts = {
  calculation: ['Kalkulation', 'Calculation'],
  offer: ['Angebot', 'Offer'],
  contract: ['Auftrag', 'Contract'],
  order: ['Bestellung', 'Order'],
  demand: ['Bedarfsanforderung', 'Demand'],
  deliveryNote: ['Lieferschein', 'Delivery note'],
  inboundDeliveryNote: ['Eingangslieferschein', 'Inbound delivery note'],
  invoice: ['Rechnung', 'Invoice'],
  creditNote: ['Rechnungskorrektur', 'Credit note'],
  page: ['Seite', 'Page'],

  clientNumber: ['Kundennummer', 'Client no.'],
  supplierNumber: ['Lieferantennummer', 'Supplier no.'],
  contact: ['Kontakt', 'Contact'],
  phoneNumber: ['Telefon', 'Phone no.'],
  eMail: ['E-Mail', 'Email'],
  date: ['Datum', 'Date'],
  serviceDate: ['Leistungsdatum: {{from}}', 'Date of service: {{from}}'],
  servicePeriod: ['Leistungszeitraum: {{from}} – {{to}}', 'Period of service: {{from}} – {{to}}'],

  positionNumber: ['Pos.', 'Pos.'],
  description: ['Artikelbezeichnung', 'Description'],
  amount: ['Menge', 'Qty.'],
  singlePrice: ['Einzel', 'Single'],
  discount: ['Rabatt', 'Discount'],
  totalPrice: ['Gesamt', 'Total'],
  subtotal: ['Zwischensumme', 'Subtotal'],
  titleTotal: ['Titelsumme', 'Title total'],

  net: ['Gesamt netto', 'Net price'],
  vat: ['MwSt {{rate}} % auf {{net}}', 'VAT {{rate}}% on {{net}}'],
  gross: ['Gesamtbetrag', 'Gross price'],
  paymentTerms: ['Zahlungsziel', 'Payment terms'],
  payableNet: [
    'Zahlbar innerhalb von {{days}} Tagen netto ohne Abzug.',
    'Payable within {{days}} days net without deductions.',
  ],
  payableGross: [
    'Zahlbar innerhalb von {{days}} Tagen brutto ohne Abzug.',
    'Payable within {{days}} days gross without deductions.',
  ],
  payableNow: ['Zahlbar sofort ohne Abzug.', 'Payable immediately without deductions.'],
  cashDiscount: ['{{percent}} % Skonto innerhalb von {{days}} Tagen, ', '{{percent}}% discount within {{days}} days, '],
  secondCashDiscount: ['{{percent}} % innerhalb von {{days}} Tagen, ', '{{percent}}% within {{days}} days, '],
  otherwiseNet: ['sonst {{days}} Tage netto.', 'otherwise {{days}} days net.'],
  otherwiseWhole: ['sonst ohne Abzug.', 'otherwise without deductions.'],
} as const satisfies Record<DocumentKind | (string & {}), readonly [string, string]>

const GERMAN = 0

/** Whether an invoice corrects another one and pays money back. */
export const isCreditNote = (kind: DocumentKind, { value }: AnyRecord) => kind === 'invoice' && value < 0

/** The printed heading, such as "Angebot 4711". */
export const paperTitle = (kind: DocumentKind, document: AnyRecord) =>
  `${reportTexts(document)(isCreditNote(kind, document) ? 'creditNote' : kind)} ${document[recordKinds[kind].number] ?? ''}`

/** The address of a paper that does not go to the main address of the company. */
const receivers: Partial<Record<DocumentKind, string>> = {
  deliveryNote: 'additionalAddress1Text',
  invoice: 'additionalAddress2Text',
}
export const paperAddress = (kind: DocumentKind, document: AnyRecord): string | null =>
  document[receivers[kind]!] || document.businessPartnerText

/** Documents without a language are printed in English. */
export function reportTexts({ language }: AnyRecord) {
  const place = language?.id === GERMAN ? 0 : 1
  return (name: keyof typeof texts, values: Record<string, unknown> = {}) =>
    texts[name][place].replace(/{{(\w+)}}/g, (_, value: string) => String(values[value]))
}
