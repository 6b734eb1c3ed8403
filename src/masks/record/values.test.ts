// @vitest-environment node
import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { changesOf, normalizeMaskValues } from './values.ts'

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

test('rendering a field changes nothing, clearing it does', () => {
  const stored = { id: 7, address: null, partner: { id: 3 }, list: [1], text: 'a', _customFields: { a: 1, b: 2 } }
  expect(changesOf({ ...stored, address: { partner: undefined, contact: null } }, stored)).toEqual({})
  const changes = { address: { partner: { id: 5 } }, partner: null, list: [], text: '', _customFields: { b: null } }
  expect(changesOf({ ...changes, id: 8, _customFields: { a: 1, b: null } }, stored)).toEqual(changes)
})
