// The positions of a document: what each costs, what they add up to, and the order they keep.
import type { Row } from './store.ts'

const words = (text: string) => new Set<unknown>(text.split(/\s+/))
const titles = words('TITEL TITEL_INTERN')
const others = words('TITEL_OHNE_NUMMER TEXTZEILE ZWISCHENSUMME TITELSUMME SEITENUMBRUCH UMWANDLUNGSHISTORIE')
const isCharged = ({ positionsArt }: Row) => !titles.has(positionsArt) && !others.has(positionsArt)
/** Parts of a bill of materials are in the price of the whole. */
const counts = (position: Row) => !position.posCode && isCharged(position)

/** Amounts are whole numbers while they are calculated: 0.0375 is 375 ten-thousandths, so that no sum is a cent off. */
const exact = (value: unknown) => BigInt(Math.round(Number(value ?? 0) * 10_000))
const rounded = (value: bigint, unit: bigint) => (value + (value < 0n ? -unit : unit) / 2n) / unit
const euros = (cents: bigint) => Number(cents) / 100
/** The product of two numbers with up to four decimals each, with four decimals. */
const times = (one: unknown, other: unknown) => Number(rounded(exact(one) * exact(other), 10_000n)) / 10_000

/** In cents. Where a text stands in place of the price ("inclusive"), nothing is charged. */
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

/** The whole costs what its parts cost together; of each part there are as many as all the wholes need. */
function withParts(whole: Row, parts: Row[]): Row[] {
  const price = parts.reduce((sum, part) => sum + netOf({ ...part, anzahl: part.slAnzahl }), 0n)
  return [
    withTotal(parts.length ? { ...whole, einzelpreis: euros(price) } : whole),
    ...parts.map((part) => withTotal({ ...part, anzahl: times(part.slAnzahl, whole.anzahl) })),
  ]
}

/** Every position in its place, with its number and total; parts stand right behind their whole. */
export function recalculated(positions: Row[]): Row[] {
  const rows: Row[] = []
  let [subtotal, titleTotal] = [0n, 0n]
  let [inDocument, inTitle, title] = [0, 0, '']
  for (const row of positions) {
    const { positionsArt, posCode, code } = row
    if (posCode) continue
    if (titles.has(positionsArt)) {
      title = String(++inDocument)
      inTitle = 0
      titleTotal = 0n
      rows.push({ ...row, nummer: title })
    } else if (positionsArt === 'TITELSUMME') {
      rows.push({ ...row, nummer: '', gesamtpreis: euros(titleTotal) })
    } else if (positionsArt === 'ZWISCHENSUMME') {
      rows.push({ ...row, nummer: '', gesamtpreis: euros(subtotal) })
      subtotal = 0n
    } else if (!isCharged(row)) {
      rows.push({ ...row, nummer: '' })
    } else {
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
 * The new place of a single position is counted without it, that of a bill of materials with it. A position put
 * between the parts of a bill of materials becomes one of them; a part put elsewhere stands for itself.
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
/** Rounds an amount in euros. */
export const cents = (amount: number) => sumOf([amount])

export function sumsOf(positions: Row[]) {
  const rates = ratesOf(positions)
  return { value: sumOf(rates.map(({ net }) => net)), grossValue: sumOf(rates.map(({ gross }) => gross)) }
}
