// @vitest-environment node
import { expect, test } from 'vitest'
import { bookingOf } from './booking.ts'

test('only fills the rows whose account exists', () => {
  const accounts = [
    { id: 7, number: 4660 },
    { id: 8, number: 4670 },
  ]
  const kind = { ledgerAccount1: 1, vat1: 7, ledgerAccount2: 4670, vat2: 0, ledgerAccount3: null, vat3: 19 }
  expect(bookingOf(kind, accounts)).toEqual({ ledgerAccount2: accounts[1], vat2: 0 })
  expect(bookingOf(kind, [])).toEqual({})
  expect(bookingOf(null, accounts)).toEqual({})
})
