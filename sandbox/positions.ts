// The positions of a document: their prices, sums and order.
import type { Row } from './store.ts'

const words = (text: string) => new Set<unknown>(text.split(/\s+/))
const titles = words('TITEL TITEL_INTERN')
const others = words('TITEL_OHNE_NUMMER TEXTZEILE ZWISCHENSUMME TITELSUMME SEITENUMBRUCH UMWANDLUNGSHISTORIE')
const isCharged = ({ positionsArt }: Row) => !titles.has(positionsArt) && !others.has(positionsArt)
/** The parts of a bill of materials are included in its price. */
const counts = (position: Row) => !position.posCode && isCharged(position)

/** Converts an amount to an integer of ten-thousandths (0.0375 is 375), so that sums are exact. */
const exact = (value: unknown) => BigInt(Math.round(Number(value ?? 0) * 10_000))
const rounded = (value: bigint, unit: bigint) => (value + (value < 0n ? -unit : unit) / 2n) / unit
const euros = (cents: bigint) => Number(cents) / 100
/** Multiplies two numbers and keeps four decimals. */
const times = (one: unknown, other: unknown) => Number(rounded(exact(one) * exact(other), 10_000n)) / 10_000

/** The net amount in cents. A position with a text instead of its price ("inclusive") is free. */
const netOf = ({ anzahl, einzelpreis, rabatt, stattGPreis }: Row) =>
  stattGPreis ? 0n : rounded(exact(anzahl) * exact(einzelpreis) * (1_000_000n - exact(rabatt)), 10n ** 12n)
const taxOf = (net: bigint, rate: unknown) => rounded(net * exact(rate), 1_000_000n)

function withTotal(position: Row): Row {
  const { anzahl, einzelpreis, einzelgewicht, ekPreis, mwst } = position
  const net = netOf(position)
  return {
    ...position,
    einzelpreisBrutto: times(einzelpreis, 1 + Number(mwst ?? 0) / 100),
    gesamtpreis: euros(net),
    gesamtpreisBrutto: euros(net + taxOf(net, mwst)),
    rohertrag: euros(net - rounded(exact(anzahl) * exact(ekPreis), 1_000_000n)),
    ...(einzelgewicht != null && { gewicht: times(anzahl, einzelgewicht) }),
  }
}

/**
 * The price of a bill of materials is the sum of its parts. The quantity of each part is multiplied by that of the
 * bill.
 */
function withParts(whole: Row, parts: Row[]): Row[] {
  const price = parts.reduce((sum, part) => sum + netOf({ ...part, anzahl: part.slAnzahl }), 0n)
  return [
    withTotal(parts.length ? { ...whole, einzelpreis: euros(price) } : whole),
    ...parts.map((part) => withTotal({ ...part, anzahl: times(part.slAnzahl, whole.anzahl) })),
  ]
}

/** Recalculates the order, numbers and totals of all positions. Parts come directly after their bill of materials. */
export function recalculated(positions: Row[]): Row[] {
  const rows: Row[] = []
  let [subtotal, titleTotal] = [0n, 0n]
  let [inDocument, inTitle, title] = [0, 0, '']
  /** The title of a bill of materials ends after its parts. */
  let setCode: unknown
  const endTitle = () => {
    title = ''
    titleTotal = 0n
    setCode = undefined
  }
  for (const row of positions) {
    const { positionsArt, posCode, code } = row
    if (posCode) continue
    if (titles.has(positionsArt)) {
      title = String(++inDocument)
      inTitle = 0
      titleTotal = 0n
      setCode = row.setCode
      rows.push({ ...row, nummer: title })
    } else if (positionsArt === 'TITELSUMME') {
      rows.push({ ...row, nummer: '', gesamtpreis: euros(titleTotal) })
      endTitle()
    } else if (positionsArt === 'ZWISCHENSUMME') {
      rows.push({ ...row, nummer: '', gesamtpreis: euros(subtotal) })
      subtotal = 0n
    } else if (!isCharged(row)) {
      rows.push({ ...row, nummer: '' })
    } else {
      if (setCode && row.setCode !== setCode) endTitle()
      const nummer = title ? `${title}.${++inTitle}` : String(++inDocument)
      const parts = positionsArt === 'STUECKLISTE' ? positions.filter((part) => part.posCode === code) : []
      const [whole, ...rest] = withParts(row, parts)
      rows.push({ ...whole, nummer }, ...rest.map((part, index) => ({ ...part, nummer: `${nummer}.${index + 1}` })))
      subtotal += netOf(whole!)
      titleTotal += netOf(whole!)
    }
  }
  return rows.map((row, index) => ({ ...row, index }))
}

const blockOf = (positions: Row[], code: unknown) =>
  positions.filter((row) => row.code === code || row.posCode === code)
const without = (positions: Row[], gone: Row[]) => positions.filter((row) => !gone.includes(row))

export const removed = (positions: Row[], codes: unknown[]) =>
  without(
    positions,
    codes.flatMap((code) => blockOf(positions, code)),
  )

/**
 * Moves a position. The new index of a single position does not count the position itself, but that of a bill of
 * materials does. A position between the parts of a bill of materials becomes a part of it. A part that is moved
 * elsewhere becomes independent.
 */
export function moved(positions: Row[], code: unknown, newIndex: number) {
  const block = blockOf(positions, code)
  const [row] = block
  const rest = without(positions, block)
  const isWhole = row?.positionsArt === 'STUECKLISTE'
  const next = isWhole ? positions.slice(newIndex).find((one) => !block.includes(one)) : rest[newIndex]
  const at = next ? rest.indexOf(next) : rest.length
  if (row?.positionsArt === 'STANDARD') {
    const before = rest[at - 1]
    const staysLast = !!row.posCode && (before?.posCode === row.posCode || before?.code === row.posCode)
    const posCode = next?.posCode || (staysLast ? row.posCode : 0)
    block[0] = { ...row, posCode, slAnzahl: posCode ? (row.slAnzahl ?? row.anzahl) : undefined }
  }
  return rest.toSpliced(at, 0, ...block)
}

/** Net amount and tax for each rate. As on the printed document, tax is calculated from the sum, not per position. */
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

/** Adds amounts in euros without rounding errors. */
export const sumOf = (amounts: number[]) => Math.round(amounts.reduce((sum, amount) => sum + amount * 100, 0)) / 100
/** Rounds an amount in euros to cents. */
export const cents = (amount: number) => sumOf([amount])

export function sumsOf(positions: Row[]) {
  const rates = ratesOf(positions)
  return { value: sumOf(rates.map(({ net }) => net)), grossValue: sumOf(rates.map(({ gross }) => gross)) }
}
