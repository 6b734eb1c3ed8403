// @vitest-environment node
import { expect, it } from 'vitest'
import { withBankDetail } from './bankDetails.ts'

it('allows only one main account, and replaces entries that are not saved yet', () => {
  const first = withBankDetail([], { iban: 'A', isMainBank: true })
  const both = withBankDetail(first, { iban: 'B', isMainBank: true })
  expect(both).toEqual([
    { iban: 'A', isMainBank: false },
    { iban: 'B', isMainBank: true },
  ])
  expect(withBankDetail(both, { iban: 'A2', isMainBank: false }, 0)).toEqual([
    { iban: 'A2', isMainBank: false },
    { iban: 'B', isMainBank: true },
  ])
})

it('finds a stored entry by id, even after a colleague has deleted another one', () => {
  const typed = { id: 7, iban: 'B2' }
  expect(withBankDetail([{ id: 7, iban: 'B' }], typed, 1)).toEqual([typed])
  expect(withBankDetail([{ id: 9, iban: 'C' }], typed, 0)).toEqual([{ id: 9, iban: 'C' }, typed])
})
