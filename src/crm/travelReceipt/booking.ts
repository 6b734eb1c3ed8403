import type { FormValues } from '../../masks/record/values.ts'

/** A receipt is split into up to three amounts. */
export const rows = [1, 2, 3] as const

/** A kind of cost says where each row is booked; rows of which it says nothing stay as they are. */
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
