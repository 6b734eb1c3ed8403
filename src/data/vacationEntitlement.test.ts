import { expect, test } from 'vitest'
import { statsOf } from './vacationEntitlement.ts'

const thisYear = new Date().getFullYear()
const day = (date: string, amount = 1, simpleVacationKind: object | null = null) => ({
  date,
  amount,
  simpleVacationKind,
})

test('the remaining days are the entitlement plus the days carried over, minus the ordinary vacation', () => {
  const entitlements = [{ jahr: 2026, anspruch: 30, vorjahr: 2.5 }]
  const days = [
    day('2026-01-01T00:00:00+01:00'),
    day('2026-12-31T00:00:00Z', 0.5),
    day('2026-07-01T00:00:00Z', 1, { id: 101 }),
    day('2027-01-04T00:00:00Z'),
    null,
  ]
  expect(statsOf(2026, entitlements, days)).toMatchObject({ total: 32.5, used: 1.5, remaining: 31 })
})

test('only a future year can be without an entitlement', () => {
  expect(statsOf(thisYear + 1, [], [])).toMatchObject({ isOpen: true })
  expect(statsOf(thisYear, [], [day(`${thisYear}-03-02`)])).toMatchObject({ isOpen: false, remaining: -1 })
})
