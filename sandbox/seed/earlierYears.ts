// Records of earlier years, so that statistics can compare them.
import { headSums, successor } from '../erp.ts'
import { recalculated } from '../positions.ts'
import type { Row } from '../store.ts'
import { plusDays } from './kit.ts'

const YEAR = 365
const goodsOf = (document: Row) => (document.positionen as Row[]).filter(({ anzahl, posCode }) => anzahl && !posCode)

/**
 * Copies a record to another day, with only one article. The copy has its own key and number, so that the others keep
 * theirs.
 */
function again(
  kind: 'contract' | 'invoice',
  row: Row,
  range: number,
  date: string,
  factor: number,
  next: () => number,
) {
  const [article] = goodsOf(row)
  const number = Number(row.nummer) - range * 5_000
  const dates = { date, contractDate: date, insertTime: date, updateTime: date, bookingDate: date }
  const done = { frozen: true, isClosed: true, paid: true, ra: true }
  const source = { ...row, positionen: [{ ...article, anzahl: Number(article?.anzahl ?? 1) * factor }] }
  const copy = successor(kind, kind, source, { ...dates, ...done, number, contractNumber: String(number) }, next)
  const positionen = recalculated(copy.positionen)
  return { ...copy, code: range * 10_000 + Number(row.code), positionen, ...headSums(kind, positionen) }
}

/** Similar orders of the same customers in the two years before the first order. */
export const earlierOrders = (orders: Row[], next: () => number, today: string): Row[] =>
  [2, 1].flatMap((distance) => {
    const age = distance * YEAR
    return (
      orders
        .filter(({ datum }) => plusDays(datum, YEAR) > today && plusDays(datum, -age) < String(orders[0]?.datum))
        // Some companies became customers later.
        .filter(({ hauptadresseCompanyCode }) => Number(hauptadresseCompanyCode) % 5 >= distance)
        .map((order, index) =>
          again('contract', order, distance, plusDays(order.datum, -age), [8, 5, 6][index % 3]! - distance, next),
        )
    )
  })

/** Credit notes for some invoices. */
export const creditNotes = (invoices: Row[], next: () => number, today: string): Row[] =>
  invoices
    .filter(({ code, datum }) => Number(code) % 12 === 5 && plusDays(datum, 9) < today)
    .map((invoice) => again('invoice', invoice, 3, plusDays(invoice.datum, 9), -0.5, next))

/** Copies times, vacation and sickness to the previous year, before the first existing row. */
export function withYearBefore(rows: Row[]): Row[] {
  const first = rows.map(({ datum }) => String(datum)).sort()[0]!
  const earlier = (value: unknown) => (/^\d{4}-\d\d-\d\dT/.test(String(value)) ? plusDays(value, -52 * 7) : value)
  const before = rows
    .map((row) => Object.fromEntries(Object.entries(row).map(([name, value]) => [name, earlier(value)])))
    .filter(({ datum }) => String(datum) < first)
  return [...rows, ...before.map((row, index) => ({ ...row, code: rows.length + index + 1 }))]
}
