import { expect, test } from 'vitest'
import { findText } from '../i18n/texts.ts'
import { type EnumerationName, enumerations, enumerationText } from './enumerations.tsx'

test.each(Object.keys(enumerations) as EnumerationName[])('every value of %s has a text', (name) => {
  // The text of "PDF" is the same as its value.
  const coded = enumerations[name].values.filter((value) => value !== 'PDF')
  for (const value of coded) expect(enumerationText(name, value)).not.toBe(String(value))
  expect(enumerationText(name, null)).toBe('')
})

test('shows unknown values of newer servers unchanged', () => {
  expect(findText('TASK_STATUS.NEU')).toBeUndefined()
  expect(enumerationText('taskStatus', 'NEU')).toBe('NEU')
})
