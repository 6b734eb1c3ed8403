// @vitest-environment node
import { expect, it } from 'vitest'
import { fullNumber } from './contactColumns.tsx'

it.each([
  ['24', '09122 641-0', '09122 641-24'],
  ['-24', '09122 641-0', '09122 641-24'],
  ['24', '09122 6410', '09122 6410-24'],
  ['24', '09122,641-0', '09122-641-24'],
  ['0171 5', '09122 641-0', '0171 5'],
  ['24', '', '24'],
])('shows the number %s at a company with %s as %s', (number, company, shown) =>
  expect(fullNumber(number, company)).toBe(shown),
)
