// What offers, orders, delivery notes and invoices have in common: their sums, and how one is made from another.
import { definitionOf, inServerWords } from './model.ts'
import type { Row } from './store.ts'

/** The kinds of documents by the word the server has for them. */
export const documentKinds: Record<string, string> = {
  KALKULATION: 'calculation',
  ANGEBOT: 'offer',
  AUFTRAG: 'contract',
  LIEFERSCHEIN: 'deliveryNote',
  RECHNUNG: 'invoice',
  BEDARFSANFORDERUNG: 'demand',
  BESTELLUNG: 'order',
  EINGANGSLIEFERSCHEIN: 'inboundDeliveryNote',
}

const withoutAmount = new Set([
  'TITEL',
  'TITEL_INTERN',
  'TITEL_OHNE_NUMMER',
  'TITELSUMME',
  'TEXTZEILE',
  'ZWISCHENSUMME',
  'SEITENUMBRUCH',
  'UMWANDLUNGSHISTORIE',
])
/** Parts of a bill of materials are in the price of the whole. */
const counts = (position: Row) => !position.posCode && !withoutAmount.has(String(position.positionsArt))

/** Amounts are whole numbers while they are calculated: 0.0375 is 375 ten-thousandths, so that no sum is a cent off. */
const exact = (value: unknown) => BigInt(Math.round(Number(value ?? 0) * 10_000))
const rounded = (value: bigint, unit: bigint) => (value + (value < 0n ? -unit : unit) / 2n) / unit
const euros = (cents: bigint) => Number(cents) / 100

const netOf = ({ anzahl, einzelpreis, rabatt }: Row) =>
  rounded(exact(anzahl) * exact(einzelpreis) * (1_000_000n - exact(rabatt)), 10n ** 12n)
const taxOf = (net: bigint, rate: unknown) => rounded(net * exact(rate), 1_000_000n)

/** A position with its total; what carries no amount stays as it is. */
export function withTotal(position: Row): Row {
  if (withoutAmount.has(String(position.positionsArt))) return position
  const net = netOf(position)
  return { ...position, gesamtpreis: euros(net), gesamtpreisBrutto: euros(net + taxOf(net, position.mwst)) }
}

/** Net and tax of a document for each rate, as they stand on the paper: tax is not worked out line by line. */
export function ratesOf(positions: Row[]) {
  const nets = new Map<number, bigint>()
  for (const position of positions.filter(counts)) {
    const rate = Number(position.mwst ?? 0)
    nets.set(rate, (nets.get(rate) ?? 0n) + netOf(position))
  }
  return [...nets].map(([rate, net]) => {
    const tax = taxOf(net, rate)
    return { rate, net: euros(net), tax: euros(tax), gross: euros(net + tax) }
  })
}

/** Adds amounts in euros without a cent being lost. */
export const sumOf = (amounts: number[]) => Math.round(amounts.reduce((sum, amount) => sum + amount * 100, 0)) / 100

export function sumsOf(positions: Row[]) {
  const rates = ratesOf(positions)
  return { value: sumOf(rates.map(({ net }) => net)), grossValue: sumOf(rates.map(({ gross }) => gross)) }
}

// What belongs to a document alone.
const ownFields = new Set(
  `id number date insertTime updateTime createdByLoginId createdByUserCode frozen isClosed contractNumber contractDate
  declined paid ra shopApproved bookingDate status1 status2 status3 status4 status5 lookupId`.split(/\s+/),
)

/** A new document with the head and the positions of another one, of any kind; each position knows where it came from. */
export function successor(
  from: string,
  to: string,
  source: Row,
  more: Record<string, unknown>,
  nextNumber: () => number,
) {
  const theirs = definitionOf(from).fieldDefinitions
  const head = Object.fromEntries(
    Object.entries(definitionOf(to).fieldDefinitions).flatMap(([name, { alias, entity }]) =>
      entity || ownFields.has(name) || !theirs[name] ? [] : [[alias, source[theirs[name].alias]]],
    ),
  )
  const codes = new Map<unknown, number>()
  const __typename = to === 'inboundDeliveryNote' ? 'Wareneingang' : 'Position'
  const positionen = ((source.positionen ?? []) as Row[]).map((position) => {
    const code = nextNumber()
    codes.set(position.code, code)
    const posCode = codes.get(position.posCode) ?? 0
    return { ...position, __typename, code, posCode, altId: undefined, originalCode: position.code }
  })
  return { ...head, ...inServerWords(to, more), positionen }
}
