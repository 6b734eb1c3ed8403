// @vitest-environment node
import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { changedFields, normalizeMaskValues, pickSelectedFields } from './values.ts'

test("converts the server's values into form values", () => {
  const local = DateTime.fromISO('2024-05-01T08:00:00.000Z').toFormat("yyyy-MM-dd'T'HH:mm:ss.SSSZZ")
  const record = {
    note: 'a\r\nb',
    start: '2024-05-01T08:00:00.000Z',
    end: '0001-01-01T00:00:00.000+00:53',
    day: '2024-05-01',
    short: '2024-05-01T08:00',
    customer: { note: 'a\r\n' },
  }
  expect(normalizeMaskValues(record)).toEqual({ ...record, note: 'a\nb', start: local, end: null })
  expect(normalizeMaskValues(undefined)).toEqual({})
})

test.each([
  [
    { a: true, b: { c: true, d: false } },
    { id: 5, a: 1, b: { c: 2 } },
  ],
  [
    { a: false, list: [false, true], missing: true },
    { id: 5, list: [undefined, 'y'] },
  ],
  [
    { b: { c: false }, none: { c: true } },
    { id: 5, none: null },
  ],
])('picks only selected fields: %j', (selection, expected) => {
  const record = { id: 5, a: 1, b: { c: 2, d: 3 }, list: ['x', 'y'], none: null }
  expect(pickSelectedFields(record, selection)).toEqual(expected)
})

test('rendering a field changes nothing, clearing it does', () => {
  const stored = { address: null, partner: { id: 3 }, list: [1], text: 'a' }
  expect(changedFields({ ...stored, address: { partner: undefined, contact: null } }, stored)).toEqual({})
  expect(changedFields({ address: { partner: { id: 5 } }, partner: null, list: [], text: '' }, stored)).toEqual({
    address: true,
    partner: true,
    list: true,
    text: true,
  })
})
