/*
 * Tests the helpers that map languages to form fields, choose which versions a save sends and
 * strip old signatures. They work on plain objects, so no form or server is needed.
 */
import { expect, test } from 'vitest'
import { NIL_UUID } from '../../lib/text.ts'
import { changedVersions, languagesOf, newVersion, pathOf, withoutSignature } from './versions.ts'

/**
 * English has a signature and French has none, so both outcomes for `signaturId` are covered.
 */
const english = { id: 'e', languageCode: 1, subject: 'Offer', body: '<p>Hello</p>', signature: { id: 's' } }
const french = { id: 'f', languageCode: 2, subject: 'Offre', body: '', signature: null }
const stored = { id: 'm', name: 'Angebot', eMailTemplateKind: 'KEINE', groupId: 'g', childs: [english, french] }

test('finds the form fields of each language', () => {
  const languages = languagesOf(stored)
  expect([0, 1, 2, 3].map((language) => pathOf(languages, language))).toEqual(['', 'childs.0.', 'childs.1.', undefined])
})

test('a save sends only the changed languages, but all if a shared field has changed', () => {
  // Has no id and no match in `stored`, so it counts as changed.
  const dutch = newVersion({ signature: { id: 's' } }, 3)
  // French is passed on unchanged and must be missing from the result.
  const changed = { ...stored, childs: [{ ...english, subject: 'Our offer' }, french, dutch] }
  const common = { name: 'Angebot', eMailTemplateKind: 'KEINE', groupId: 'g', parentId: 'm' }
  expect(changedVersions(changed, stored)).toEqual([
    { id: 'e', languageCode: 1, subject: 'Our offer', body: '<p>Hello</p>', signaturId: 's', ...common },
    { languageCode: 3, subject: '', body: '', signaturId: 's', ...common },
  ])
  // Only the shared name differs, yet both versions must be sent, because each carries a copy of
  // it.
  const renamed = changedVersions({ ...stored, name: 'Neu' }, stored)
  expect(renamed.map(({ id, name, signaturId }) => [id, name, signaturId])).toEqual([
    ['e', 'Neu', 's'],
    ['f', 'Neu', NIL_UUID],
  ])
})

test('removes the copy of a signature from an older text', () => {
  // Only the text that contains the word `signature` is rewritten; the second one must come back
  // exactly as it was.
  expect(withoutSignature('<p style="x">Hallo</p><div class="signature">Gruß</div>')).not.toContain('Gruß')
  expect(withoutSignature('<p>Hallo</p>')).toBe('<p>Hallo</p>')
})
