// @vitest-environment node
import { expect, it } from 'vitest'
import { fullNumber } from './contactColumns.tsx'

it.each([
  ['24', '09122 641-0', '09122 641-24'],
  ['-24', '09122 641-0', '09122 641-24'],
  ['24', '09122 6410', '09122 6410-24'],
  ['24', '09122,641-0', '09122-641-24'],
  ['-27', '07851 99-12', '07851 99-27'],
  ['-27', '+44 (0)20 7946-0018', '+44 (0)20 7946-27'],
  ['27', '07851 / 99 - 12 (Zentrale)', '07851 / 99 - 27'],
  ['24', '09122-641000', '09122-641000-24'],
  ['0171 5', '09122 641-0', '0171 5'],
  ['24', '', '24'],
])('shows the number %s at a company with %s as %s', (number, company, shown) =>
  expect(fullNumber(number, company)).toBe(shown),
)
