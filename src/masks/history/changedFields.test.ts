import { expect, test } from 'vitest'
import { setLanguage } from '../../i18n/texts.ts'
import { readable } from './changedFields.ts'

test.each([
  ['Wert', '20406.4', '20.406,40'],
  ['Bruttowert', '24283.62', '24.283,62'],
  ['Stunden', '1.5', '1,5'],
  ['Stunden', '8', '8'],
  ['Titel', '1.5', '1.5'],
  ['Wiedervorlage', '2026-12-30T22:07:00.000', '30.12.26'],
  ['Prioritaet', '1', 'Hoch', 'ticket'],
  ['Prioritaet', '10', 'Niedrig', 'task'],
])('shows the changed %s "%s" as "%s"', (field, stored, shown, entity = '') => {
  expect(readable(stored, field, entity)).toBe(shown)
})

test('shows the status of a task in the language of the program', async () => {
  await setLanguage('en')
  expect(readable('In Bearbeitung', 'Status')).toBe('In progress')
  await setLanguage('de')
})
