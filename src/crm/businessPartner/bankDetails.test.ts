// @vitest-environment node
import { expect, it } from 'vitest'
import { withBankDetail } from './bankDetails.ts'

it('has one main account at most, and replaces an entry that was not saved yet', () => {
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

it('finds a stored entry by its id, also after a colleague has taken another one away', () => {
  const typed = { id: 7, iban: 'B2' }
  expect(withBankDetail([{ id: 7, iban: 'B' }], typed, 1)).toEqual([typed])
  expect(withBankDetail([{ id: 9, iban: 'C' }], typed, 0)).toEqual([{ id: 9, iban: 'C' }, typed])
})
