import { expect, it } from 'vitest'
import { readPersonName } from './personName.ts'

it.each([
  ['Müller', 'Müller', ''],
  ['Eva Maria Müller', 'Müller', 'Eva Maria'],
  ['Müller, Eva Maria', 'Müller', 'Eva Maria'],
  ['von Berg, Eva', 'von Berg', 'Eva'],
  ['Peter van der Berg', 'van der Berg', 'Peter'],
  ['van der Berg', 'van der Berg', ''],
  ['Maria Da Silva', 'Da Silva', 'Maria'],
  ['Lida Vonberg', 'Vonberg', 'Lida'],
  ['Frau Meier', 'Meier', '', '', true],
  ['Herr Dr. Groß', 'Groß', '', 'Dr.'],
  ['frau prof. dr. med. Eva von Berg', 'von Berg', 'Eva', 'prof. dr. med.', true],
  ['Dr Groß, Eva', 'Groß', 'Eva', 'Dr'],
  ['Meier, Dr. Eva', 'Meier', 'Eva', 'Dr.'],
  ['Fr. Eva Meier', 'Meier', 'Eva', '', true],
  ['Herrn Meier', 'Meier', ''],
  ['Hr. Meier', 'Meier', ''],
  ['Dipl.-Ing. J. Meier', 'Meier', 'J.', 'Dipl.-Ing.'],
  ['Ing-Marie Dröge', 'Dröge', 'Ing-Marie'],
  ['Phil Herr', 'Herr', 'Phil'],
])('reads "%s"', (text, name, firstName, title = '', isFemale = false) =>
  expect(readPersonName(text)).toEqual({
    isFemale,
    fields: { name, firstName, ...(title && { titleExtension: title }) },
  }),
)
