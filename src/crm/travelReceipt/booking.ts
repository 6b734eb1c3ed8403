import type { FormValues } from '../../masks/record/values.ts'

/** A receipt can be split into three amounts. */
export const rows = [1, 2, 3] as const

/** The accounts and tax rates of a kind of receipt. Rows without an account stay unchanged. */
export const bookingOf = (kind: FormValues | null, accounts: readonly FormValues[]): FormValues =>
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
