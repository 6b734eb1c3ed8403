// @vitest-environment node
import { expect, test } from 'vitest'
import { findFieldNameByAlias, translateFieldPath } from './fieldPaths.ts'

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

test('finds a server field in any case', () => {
  expect(findFieldNameByAlias('ORT', 'customer')).toBe('city')
  expect(findFieldNameByAlias('nonsense', 'customer')).toBeUndefined()
})
