/*
 * Tests how a kind of receipt fills accounts and tax rates. One test checks the defaults of a new
 * receipt directly through `firstBooking`. The others run `createBooking` as a real field effect
 * in a form: they replay a list of changes and compare the first two rows with the expected ones.
 */
import { act, renderHook } from '@testing-library/react'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { createBooking, firstBooking } from './booking.ts'

/**
 * The id is the number plus one, so code that confuses the two finds no account or a wrong one.
 */
const accounts = [4650, 4660, 4670, 4999].map((number) => ({ id: number + 1, number }))
const own = { ledgerAccount1: accounts[3] }
/**
 * No account has the number 1, so the third row is left alone and its rate of 7 is never used.
 */
const meal = { ledgerAccount1: 4650, vat1: 19, ledgerAccount2: 4660, vat2: 0, ledgerAccount3: 1, vat3: 7 }
const taxi = { ledgerAccount1: 4670, vat1: 7 }
/**
 * Without an account the rate of 16 has no effect either, because a rate is only set together with
 * its account.
 */
const other = { ledgerAccount1: null, vat1: 16 }

/**
 * Has no `id`, so only what the user enters counts as chosen. `stored` has one, so differences
 * from its kind count, too.
 */
const fresh = { receiptKind: taxi, vat1: 19, vat2: 19 }
const stored = { id: 7, receiptKind: meal, amountGross1: 10, ledgerAccount1: accounts[0], vat1: 19, vat2: 19 }

test('a new receipt has the tax rates of the remembered kind, not those corrected in the last receipt', () => {
  const last = { receiptKind: taxi, vat1: 19, vat2: 16 }
  // Row 1 gets 7 from the kind, row 2 keeps the remembered 16 as the kind has no second account,
  // and row 3 falls back to the usual rate of 0.
  expect(firstBooking(last, 0, accounts)).toEqual({ ledgerAccount1: accounts[2], vat1: 7, vat2: 16, vat3: 0 })
})

interface Step {
  kind?: FormValues | null
  /** What the user enters. */
  own?: FormValues
}
// The expected pairs are account number and tax rate of rows 1 and 2.
test.each<[string, FormValues, Step[], [account?: number, vat?: number][]]>([
  [
    'fills the rows whose account exists',
    fresh,
    [{ kind: meal }],
    [
      [4650, 19],
      [4660, 0],
    ],
  ],
  [
    'changes nothing without a kind',
    fresh,
    [{ kind: null }],
    [
      [undefined, 19],
      [undefined, 19],
    ],
  ],
  [
    'replaces an earlier kind',
    fresh,
    [{ kind: meal }, { kind: other }, { kind: taxi }],
    [
      [4670, 7],
      [4660, 0],
    ],
  ],
  [
    'replaces what a new receipt has taken over from the last one',
    { ...fresh, ledgerAccount1: accounts[2], vat1: 16 },
    [{ kind: meal }],
    [
      [4650, 19],
      [4660, 0],
    ],
  ],
  [
    'replaces the stored kind',
    stored,
    [{ kind: taxi }],
    [
      [4670, 7],
      [undefined, 19],
    ],
  ],
  [
    'keeps a chosen tax rate',
    fresh,
    [{ own: { vat1: 0 } }, { kind: meal }, { kind: taxi }],
    [
      [4670, 0],
      [4660, 0],
    ],
  ],
  [
    'keeps a chosen account',
    fresh,
    [{ kind: meal }, { own }, { kind: taxi }],
    [
      [4999, 7],
      [4660, 0],
    ],
  ],
  [
    'fills an account that the user has cleared',
    fresh,
    [{ kind: meal }, { own: { ledgerAccount1: null } }, { kind: taxi }],
    [
      [4670, 7],
      [4660, 0],
    ],
  ],
  [
    'keeps stored choices',
    { ...stored, ...own, vat1: 0 },
    [{ kind: taxi }],
    [
      [4999, 0],
      [undefined, 19],
    ],
  ],
])('another kind of receipt %s', (_, receipt, steps, expected) => {
  const { getValues, register } = renderHook(() => {
    const form = useForm<FormValues>({ defaultValues: receipt })
    useFieldChangeEffects({ receiptKind: createBooking(() => accounts) }, form)
    return form
  }).result.current
  // A step without `own` becomes a change of `receiptKind`. Going through `onChange` makes the
  // form treat it as input by the user, which `setValue` would not.
  for (const { kind, own = { receiptKind: kind } } of steps)
    for (const [name, value] of Object.entries(own))
      act(() => void register(name).onChange({ type: 'change', target: { name, value } }))
  const values = getValues()
  expect([1, 2].map((row) => [values[`ledgerAccount${row}`]?.number, values[`vat${row}`]])).toEqual(expected)
})
