import type { FieldChange, FieldEffect } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'

/** A receipt can be split into three amounts. */
export const rows = [1, 2, 3] as const

/**
 * Returns the effect of another kind of receipt: it sets the accounts and tax rates of the kind, but keeps those that
 * the user has chosen. In a stored receipt, those that differ from its kinds count as chosen.
 */
export const createBooking =
  (accountsOf: () => readonly FormValues[]): FieldEffect<'travelReceipts'> =>
  (kind, _previous, { values, before, chosen }: FieldChange) => {
    const accounts = accountsOf()
    const usual = { ...bookingOf(before.receiptKind, accounts), ...bookingOf(before.receiptKindTravelCost, accounts) }
    const isKept = (name: string) =>
      !isMissing(values[name]) &&
      (chosen.has(name) ||
        (values.id && values[`ledgerAccount${name.at(-1)}`] && idOf(values[name]) !== idOf(usual[name])))
    return Object.fromEntries(Object.entries(bookingOf(kind, accounts)).filter(([name]) => !isKept(name)))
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
