import { expect, it } from 'vitest'
import { currentSales } from './figures.tsx'

const years = [
  { toDate: '2023-12-31', value: 5 },
  { toDate: '2024-12-31T00:00:00', value: 7 },
  { toDate: '2025-12-31', value: 9 },
]

it.each([
  ['2024-06-01', 7],
  ['2024-12-31', 7],
  ['2025-01-01', 9],
  ['2026-01-01', 0],
])('on %s shows the sales of the first year that has not ended', (today, value) => {
  expect(currentSales(years, today)).toBe(value)
})
