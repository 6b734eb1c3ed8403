import { afterEach, expect, it, test } from 'vitest'
import { createMentionElement, parseStoredMentions, serializeMentions, typedMention } from './mentions.ts'

it.each([
  'Hallo @(Anna Berg)[user:12], bitte prüfen',
  '@(Anna Berg)[user:12]@(Otto Kern)[user:3] und <b>@(Miriam Öztürk)[user:7]</b>',
  '<p>a &amp; b &lt;@(Anna)[user:12]&gt; anna@example.org</p>',
])('converts a stored mention to an element and back: %s', (stored) => {
  const shown = parseStoredMentions(stored)
  expect(shown).not.toContain('[user:')
  expect(serializeMentions(shown)).toBe(stored)
})

test("shows a colleague's current name, and stores it without characters that would end the mention", () => {
  const names = new Map([['12', { text: 'Anna (Vertrieb) [Nord]' }]])
  const shown = parseStoredMentions('@(Anna)[user:12] @(Otto)[user:3]', ({ id }) => names.get(id))
  expect(shown).toContain(createMentionElement({ id: '12', text: '@Anna (Vertrieb) [Nord]' }).outerHTML)
  expect(shown).toContain('@Otto</span>')
  expect(serializeMentions(shown)).toBe('@(Anna Vertrieb Nord)[user:12] @(Otto)[user:3]')
  expect(parseStoredMentions('@(Anna)[user:12]', () => ({ text: '@(Anna)[user:12]' }))).toContain('>@@(Anna)')
})

afterEach(() => document.body.replaceChildren())

test.each([
  ['@', ''],
  ['Hallo @Max Mu', 'Max Mu'],
  ['Hallo @Ö', 'Ö'],
  ['a\u00a0@a', 'a'],
  ['anna@example.org', undefined],
  ['Hallo @ Max', undefined],
  ['Hallo', undefined],
])('searches after "%s" for %j', (text, expected) => {
  document.body.textContent = text
  getSelection()!.collapse(document.body.firstChild, text.length)
  expect(typedMention(document.body)?.typed).toBe(expected)
})
