import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useEmailAddressCheck } from './emailAddress.ts'
import { useNotices } from './notify.ts'

test.each([
  ['anna.maier@firma.example', true],
  ['"anna maier"@firma.example', true],
  ['anna@[127.0.0.1]', true],
  [' anna@firma.example ', true],
  ['info@bäckerei.example', true],
  ['anna@firma', false],
  ['anna@firma.e', false],
  ['anna..maier@firma.example', false],
  ['anna@firma.ex4mple', false],
  ['an na@firma.example', false],
])('whether %s is an e-mail address: %s', (address, isOne) => {
  const { result } = renderHook(() => ({ check: useEmailAddressCheck(), notices: useNotices() }))
  expect(!!result.current.check(address, false)).toBe(isOne)
  expect(result.current.notices).toEqual([])
})
