// @vitest-environment node
import { expect, it } from 'vitest'
import { getSearchMatch } from './searchMatch.ts'

it.each([
  // text, query, expected fragments (matches in capitals)
  ['Banana', 'AN', 'B|AN|AN|a'],
  ['aaaa', 'aa', 'AA|AA'],
  ['abc', '', 'abc'],
  ['', 'a', ''],
  [null, 'a', ''],
  ['abc', 'x', 'abc'],
  ['a.b*c', '.b*', 'a|.B*|c'],
  ['İstanbul Straße', 'straße', 'İstanbul |STRASSE'],
])('splits "%s" for the query "%s" into %s', (text, query, expected) => {
  const { match, fragments } = getSearchMatch(text, query)
  expect(fragments.map((part) => (part.match ? part.text.toUpperCase() : part.text)).join('|')).toBe(expected)
  expect(match).toBe(fragments.some((part) => part.match))
  expect(fragments.map((part) => part.text).join('')).toBe(text ?? '')
  expect(fragments.every(({ text: part, position }) => text?.slice(...position) === part)).toBe(true)
})
