import type { FieldChange, FieldEffect } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'

/** A receipt can be split into three amounts. */
export const rows = [1, 2, 3] as const

/**
 * Returns the effect of another kind of receipt: it sets the accounts and tax rates of the kind, but keeps those that
 * the user has chosen. Rows without an account stay unchanged.
 */
export function createBooking(accountsOf: () => readonly FormValues[]): FieldEffect<'travelReceipts'> {
  let filledIn: FormValues | undefined
  return (kind, _previous, { values, stored }: FieldChange) => {
    const accounts = accountsOf()
    if (!accounts.length) return undefined
    const known = filledIn ?? filledInAtFirst(stored, accounts)
    const booking = Object.fromEntries(
      Object.entries(bookingOf(kind, accounts)).filter(
        ([name]) => isMissing(values[name]) || idOf(values[name]) === idOf(known[name]),
      ),
    )
    filledIn = { ...known, ...booking }
    return booking
  }
}

/**
 * What the program had filled in when the form opened. In a new receipt this is everything, including values of the
 * last receipt. In a stored one it is the accounts and tax rates of its kinds, and the tax rates of unused rows.
 */
function filledInAtFirst(receipt: FormValues, accounts: readonly FormValues[]): FormValues {
  if (!receipt.id) return receipt
  const unused = rows.filter((row) => !receipt[`ledgerAccount${row}`] && !receipt[`amountGross${row}`])
  return {
    ...bookingOf(receipt.receiptKind, accounts),
    ...bookingOf(receipt.receiptKindTravelCost, accounts),
    ...Object.fromEntries(unused.map((row) => [`vat${row}`, receipt[`vat${row}`]])),
  }
}

/** The accounts and tax rates of a kind of receipt. */
const bookingOf = (kind: FormValues | null | undefined, accounts: readonly FormValues[]): FormValues =>
  Object.fromEntries(
    rows.flatMap((row) => {
      const account = accounts.find(({ number }) => number === kind?.[`ledgerAccount${row}`])
      return account
        ? [
            [`ledgerAccount${row}`, account],
            [`vat${row}`, kind?.[`vat${row}`]],
          ]
        : []
    }),
  )

/**
 * The accounts and tax rates of a new receipt, from what is remembered of the last one. A remembered kind sets its own
 * rates again: what the user has changed applies only to the last receipt.
 */
export const firstBooking = (last: FormValues, usualRate: unknown, accounts: readonly FormValues[]): FormValues => ({
  ...Object.fromEntries(rows.map((row) => [`vat${row}`, last[`vat${row}`] || usualRate])),
  ...bookingOf(last.receiptKind, accounts),
})

export const isMissing = (value: unknown) => value === null || value === undefined
/** Tax rates are numbers, accounts are records. */
const idOf = (value: FormValues[string]) => value?.number ?? value
