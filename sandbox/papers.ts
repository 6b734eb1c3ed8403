// Creates the PDFs of trade documents from their records.
import type { DocumentKind } from '../src/model/documentKinds.ts'
import { ratesOf } from './positions.ts'
import { type PaperRow, paperPdf } from './samples/paper.ts'
import type { Row, Store } from './store.ts'

/** Access to the records of one tenant. */
type Records = Pick<Store, 'get'> & { tenant: number }

const titles: Record<string, string> = {
  calculation: 'Kalkulation',
  offer: 'Angebot',
  contract: 'Auftragsbestätigung',
  deliveryNote: 'Lieferschein',
  invoice: 'Rechnung',
  demand: 'Bedarfsmitteilung',
  order: 'Bestellung',
  inboundDeliveryNote: 'Lieferschein',
  inboundInvoice: 'Rechnung',
} satisfies Record<DocumentKind | 'inboundInvoice', string>
export const nameOfPaper = (kind: string, { nummer, lieferscheinNummer }: Row) =>
  `${titles[kind]} ${(kind === 'inboundDeliveryNote' && lieferscheinNummer) || nummer}`

const linesOf = (text: unknown) =>
  String(text ?? '')
    .replace(/<\/(p|div|li|tr)>|<br *\/?>/g, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&nbsp;/g, ' ')
    .split('\n')
    .filter((line) => line.trim())

const dayOf = (moment: unknown) =>
  moment ? new Date(String(moment)).toLocaleDateString('de-DE', { dateStyle: 'medium' }) : ''

const moneyIn = (currency: unknown, { get }: Records) => {
  const format = new Intl.NumberFormat('de-DE', {
    style: 'currency',
    currency: String(get('currency', currency)?.name ?? 'EUR'),
  })
  return (amount: unknown) => format.format(Number(amount ?? 0))
}

const sumsOf = (positions: Row[], money: (amount: unknown) => string): [string, string][] => {
  const rates = ratesOf(positions)
  const total = (name: 'net' | 'gross') => money(rates.reduce((sum, rate) => sum + rate[name], 0))
  return [
    ['Netto', total('net')],
    ...rates.filter(({ tax }) => tax).map(({ rate, tax }): [string, string] => [`USt. ${rate} %`, money(tax)]),
    ['Gesamtbetrag', total('gross')],
  ]
}

const unseen = new Set<unknown>(['SEITENUMBRUCH', 'UMWANDLUNGSHISTORIE', 'TITEL_INTERN'])

function rowOf(position: Row, money?: (amount: unknown) => string): PaperRow {
  const { nummer, positionsArt, posCode, anzahl, einheit, einzelpreis, gesamtpreis, stattGPreis } = position
  const isTitle = /TITEL|SUMME/.test(String(positionsArt))
  const row = { number: nummer, text: linesOf(position.langtext || position.kurztext).join('\n'), isTitle }
  if (isTitle) return { ...row, total: money && /SUMME/.test(String(positionsArt)) ? money(gesamtpreis) : '' }
  if (positionsArt === 'TEXTZEILE') return row
  const count = `${Number(anzahl ?? 0).toLocaleString('de-DE')} ${einheit ?? ''}`.trim()
  // The price of a bill of materials includes its parts.
  if (!money || posCode) return { ...row, count }
  return { ...row, count, price: money(einzelpreis), total: String(stattGPreis || money(gesamtpreis)) }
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
  const partner = linesOf(document.hauptadresseText)
  const isTheirs = kind.startsWith('inbound')
  const money = /deliveryNote/i.test(kind) ? undefined : moneyIn(document.waehrungCode, store)
  const positions = ((document.positionen ?? []) as Row[]).filter(({ positionsArt }) => !unseen.has(positionsArt))
  const facts: [string, unknown][] = [
    ['Datum', dayOf(document.datum ?? document.auftragsDatum)],
    ['Bearbeiter', isTheirs ? '' : store.get('user', document.benutzerCode)?.anzeigename],
    ['Ihr Zeichen', document.ihrZeichen],
    ['Zahlbar bis', kind === 'invoice' && dayOf(document.zahlbarbis)],
  ]
  return paperPdf({
    sender: (isTheirs ? partner : us)[0] ?? '',
    isOwn: !isTheirs,
    address: isTheirs ? us : partner,
    title,
    facts: facts.filter(([, value]) => value),
    before: [...linesOf(document.notiz), ...notes, ...(isTheirs ? [] : ['', ...linesOf(document.rtfKopftext)])],
    rows: positions.map((position) => rowOf(position, money)),
    sums: money ? sumsOf(positions, money) : [],
    after: isTheirs ? [] : linesOf(document.rtfSchlusstext),
  })
}
