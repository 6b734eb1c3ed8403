// @vitest-environment node
import { expect, test } from 'vitest'
import { findFieldNameByAlias, translateFieldPath, translateFilters } from './fieldPaths.ts'
import type { DataFilter } from './request.ts'

test.each([
  ['name', 'customer', 'name'],
  ['city', 'customer', 'ort'],
  ['number.nonsense', 'customer', 'nummer'],
  ['projectStatus.closedStatus', 'project', 'projektStatus.abgeschlossenStatus'],
  ['businessPartner.data.city', 'note', 'geschaeftspartner.ort'],
  ['Feld7', 'customer', 'Feld7'],
] as const)('translates %s of %s to %s', (path, entity, expected) => {
  expect(translateFieldPath(path, entity)).toBe(expected)
})

test.each([
  ['', 'customer', /non-empty string, received ""/],
  ['group', 'customer', /non-empty string/],
  ['nonsense', 'customer', /No definition found for field "nonsense" in entity customer/],
  ['businessPartner.data.nonsense', 'note', /Could not translate "nonsense" for entities \[customer,supplier\]/],
] as const)('refuses "%s" of %s', (path, entity, message) => {
  expect(() => translateFieldPath(path, entity)).toThrow(message)
})

test('keeps the conditions and the logic of filters', () => {
  const filter: DataFilter = [
    { city: { $eq: 'Köln' } },
    {},
    { $or: [] },
    { $or: [{ name: { $eq: '%a%' } }, { number: { $eq: '%a%' } }] },
  ]
  expect(translateFilters(filter, 'customer')).toEqual([
    { ort: { $eq: 'Köln' } },
    { $or: [{ name: { $eq: '%a%' } }, { nummer: { $eq: '%a%' } }] },
  ])
  expect(translateFilters(undefined, 'customer')).toBeUndefined()
  expect(() => translateFilters([{ $or: { name: {} } } as never], 'customer')).toThrow('must be an array')
  expect(() => translateFilters([{ name: {}, city: {} }] as DataFilter, 'customer')).toThrow('multiple keys')
})

test('finds a server field in any case', () => {
  expect(findFieldNameByAlias('ORT', 'customer')).toBe('city')
  expect(findFieldNameByAlias('nonsense', 'customer')).toBeUndefined()
})
