// Creates the PDFs of trade documents from their records.
import type { DocumentKind } from '../src/model/documentKinds.ts'
import { ratesOf } from './positions.ts'
import { type PaperRow, paperPdf } from './samples/paper.ts'
import type { Row, Store } from './store.ts'

/** Access to the records of one tenant. */
type Records = Pick<Store, 'get'> & { tenant: number }

/** The texts of the documents in German and English. */
const texts = {
  calculation: ['Kalkulation', 'Calculation'],
  offer: ['Angebot', 'Offer'],
  contract: ['Auftragsbestätigung', 'Order confirmation'],
  deliveryNote: ['Lieferschein', 'Delivery note'],
  invoice: ['Rechnung', 'Invoice'],
  creditNote: ['Rechnungskorrektur', 'Credit note'],
  demand: ['Bedarfsmitteilung', 'Request'],
  order: ['Bestellung', 'Purchase order'],
  inboundDeliveryNote: ['Lieferschein', 'Delivery note'],
  inboundInvoice: ['Rechnung', 'Invoice'],
  date: ['Datum', 'Date'],
  editor: ['Bearbeiter', 'Contact'],
  yourSign: ['Ihr Zeichen', 'Your ref.'],
  payableUntil: ['Zahlbar bis', 'Payable until'],
  cashDiscount: ['Skonto', 'Cash discount'],
  days: ['Tage', 'days'],
  discount: ['abzüglich Rabatt', 'less discount'],
  net: ['Netto', 'Net'],
  tax: ['USt.', 'VAT'],
  on: ['auf', 'on'],
  service: ['Leistung', 'Service'],
  total: ['Gesamtbetrag', 'Total'],
  page: ['Seite', 'Page'],
} satisfies Record<DocumentKind | (string & {}), [string, string]>

const wordsOf = ({ sprache }: Row) => {
  const place = (sprache as Row | null | undefined)?.code ? 1 : 0
  return (name: string) => texts[name as keyof typeof texts][place]!
}

/** Invoices with a negative total return money to the customer. */
export const isCreditNote = (kind: string, { wert }: Row) => kind === 'invoice' && Number(wert) < 0

export const nameOfPaper = (kind: string, document: Row) => {
  const { nummer, lieferscheinNummer } = document
  const title = wordsOf(document)(isCreditNote(kind, document) ? 'creditNote' : kind)
  return `${title} ${(kind === 'inboundDeliveryNote' && lieferscheinNummer) || nummer}`
}

const signs: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', amp: '&' }

const linesOf = (text: unknown) =>
  String(text ?? '')
    .replace(/<\/(p|div|li|tr)>|<br *\/?>/g, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&(\w+);/g, (entity, name: string) => signs[name] ?? entity)
    .split('\n')
    .filter((line) => line.trim())

/** The date in the time zone of the company. */
const dayOf = (moment: unknown) =>
  moment ? new Date(String(moment)).toLocaleDateString('de-DE', { dateStyle: 'medium', timeZone: 'Europe/Berlin' }) : ''
const daysAfter = (moment: unknown, days: unknown) =>
  days == null ? undefined : new Date(Date.parse(String(moment)) + Number(days) * 864e5)

const moneyIn = (currency: unknown, { get }: Records) => {
  const format = new Intl.NumberFormat('de-DE', {
    style: 'currency',
    currency: String(get('currency', currency)?.name ?? 'EUR'),
  })
  const ofUnit = new Intl.NumberFormat('de-DE', { ...format.resolvedOptions(), maximumFractionDigits: 4 })
  return (amount: unknown, isOfUnit = false) => (isOfUnit ? ofUnit : format).format(Number(amount ?? 0))
}

type Words = ReturnType<typeof wordsOf>
type Money = ReturnType<typeof moneyIn>

const sumsOf = (positions: Row[], money: Money, word: Words): [string, string][] => {
  const rates = ratesOf(positions)
  const total = (name: 'net' | 'gross') => money(rates.reduce((sum, rate) => sum + rate[name], 0))
  return [
    [word('net'), total('net')],
    ...rates
      .filter(({ tax }) => tax)
      .map(({ rate, net, tax }): [string, string] => [
        `${word('tax')} ${rate} % ${word('on')} ${money(net)}`,
        money(tax),
      ]),
    [word('total'), total('gross')],
  ]
}

const unseen = new Set<unknown>(['SEITENUMBRUCH', 'UMWANDLUNGSHISTORIE', 'TITEL_INTERN'])

const isSum = ({ positionsArt }: Row) => /SUMME/.test(String(positionsArt))

function rowOf(position: Row, word: Words, money?: Money): PaperRow {
  const { nummer, positionsArt, posCode, anzahl, einheit, einzelpreis, gesamtpreis, stattGPreis, rabatt } = position
  const isTitle = isSum(position) || /TITEL/.test(String(positionsArt))
  const lines = linesOf(position.langtext || position.kurztext)
  const row = { number: nummer, text: lines.join('\n'), isTitle }
  if (isTitle) return { ...row, total: money && isSum(position) ? money(gesamtpreis) : '' }
  if (positionsArt === 'TEXTZEILE') return row
  const count = `${Number(anzahl ?? 0).toLocaleString('de-DE')} ${einheit ?? ''}`.trim()
  // The price of a bill of materials includes its parts.
  if (!money || posCode) return { ...row, count }
  const discount = rabatt && !stattGPreis ? [`${word('discount')} ${Number(rabatt).toLocaleString('de-DE')} %`] : []
  return {
    ...row,
    text: [...lines, ...discount].join('\n'),
    count,
    price: money(einzelpreis, true),
    total: String(stattGPreis || money(gesamtpreis)),
  }
}

/** Creates the PDF of a document. Delivery notes have no prices. */
export function documentPdf(
  kind: string,
  document: Row,
  store: Records,
  { title = nameOfPaper(kind, document), notes = [] as string[] } = {},
): Buffer {
  const tenant = store.get('tenant', store.tenant)
  const us = [tenant?.name, tenant?.strasse, `${tenant?.pLZ} ${tenant?.ort}`].map(String)
  // Delivery notes go to the delivery address, bills to the billing address.
  const other = { deliveryNote: document.nebenadresse1Text, invoice: document.nebenadresse2Text }[kind]
  const partner = linesOf(other || document.hauptadresseText)
  const isTheirs = kind.startsWith('inbound')
  const money = /deliveryNote/i.test(kind) ? undefined : moneyIn(document.waehrungCode, store)
  const positions = ((document.positionen ?? []) as Row[]).filter(
    (position) => !unseen.has(position.positionsArt) && (money || !isSum(position)),
  )
  const word = wordsOf(document)
  const { skonto, skontofrist } = document
  const service = [document.leistungsbeginn, document.leistungsende].map(dayOf).filter(Boolean)
  const isDemand = kind === 'invoice' && !isCreditNote(kind, document)
  const facts: [string, unknown][] = [
    [word('date'), dayOf(document.datum ?? document.auftragsDatum)],
    [word('editor'), isTheirs ? '' : store.get('user', document.benutzerCode)?.anzeigename],
    [word('yourSign'), document.ihrZeichen],
    [word('service'), kind === 'invoice' && [...new Set(service)].join(' – ')],
    [word('payableUntil'), isDemand && dayOf(document.zahlbarbis ?? daysAfter(document.datum, document.zahlungsfrist))],
    [word('cashDiscount'), isDemand && skonto && `${Number(skonto)} %, ${Number(skontofrist)} ${word('days')}`],
  ]
  return paperPdf({
    sender: (isTheirs ? partner : us)[0] ?? '',
    isOwn: !isTheirs,
    address: isTheirs ? us : partner,
    title,
    page: word('page'),
    facts: facts.filter(([, value]) => value),
    before: [...linesOf(document.notiz), ...notes, ...(isTheirs ? [] : ['', ...linesOf(document.rtfKopftext)])],
    rows: positions.map((position) => rowOf(position, word, money)),
    sums: money ? sumsOf(positions, money, word) : [],
    after: isTheirs ? [] : linesOf(document.rtfSchlusstext),
  })
}
