import { expect, test } from 'vitest'
import { findText } from '../i18n/texts.ts'
import { type EnumerationName, enumerations, enumerationText } from './enumerations.tsx'

test.each(Object.keys(enumerations) as EnumerationName[])('every value of %s has a name', (name) => {
  // "PDF" is called like that everywhere.
  const coded = enumerations[name].values.filter((value) => value !== 'PDF')
  for (const value of coded) expect(enumerationText(name, value)).not.toBe(String(value))
  expect(enumerationText(name, null)).toBe('')
})

test('a value that the server added later is shown as it is', () => {
  expect(findText('TASK_STATUS.NEU')).toBeUndefined()
  expect(enumerationText('taskStatus', 'NEU')).toBe('NEU')
})
