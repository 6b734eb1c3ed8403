// @vitest-environment node
import { expect, test } from 'vitest'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import { groupCustomFields, toFormCustomFields, toServerCustomFields } from './customFields.ts'

const field = (id: number, fieldType: string, name = ''): CustomFieldInfo =>
  ({ id, fieldType, name, options: [], fieldNumber: id }) as CustomFieldInfo
const one = ['TEXT', 'NUMERIC', 'DATE_TYPE', 'CHECK', 'RADIO', 'COMBO', 'CAPTION', 'ZEILENUMBRUCH'].map((type, index) =>
  field(index + 1, type),
)

test('a record without values gets the default of each kind', () => {
  expect(toFormCustomFields({ name: 'A' }, one)).toEqual({
    name: 'A',
    _customFields: { f1: '', f2: 0, f3: null, f4: false, f5: null, f6: '' },
  })
  expect(toFormCustomFields({}, [])).toEqual({ _customFields: {} })
})

test('values are stored as JSON, and texts of other clients stay unchanged, even if they look like numbers', () => {
  const customFieldList = [
    { key: 1, value: '"abc"' },
    { key: '2', value: '5' },
    { key: 6, value: 'no {json' },
    { key: 5, value: '12.50' },
  ]
  const { _customFields } = toFormCustomFields({ customFieldList }, one)
  expect(_customFields).toMatchObject({ f1: 'abc', f2: 5, f6: 'no {json', f5: '12.50' })
  expect(toServerCustomFields({ id: 3, _customFields: { f1: '', f2: 5, f5: null } })).toEqual({
    id: 3,
    customFieldList: [
      { key: 1, value: '""' },
      { key: 2, value: '5' },
    ],
  })
  expect(toServerCustomFields({ id: 3 })).toEqual({ id: 3 })
})

test('captions start groups, and line breaks start rows', () => {
  const shape = (...fields: CustomFieldInfo[]) =>
    groupCustomFields(fields).groups.map(({ name, subgroups }) => [
      name,
      ...subgroups.map((row) => row.fields.map(({ id }) => id)),
    ])
  const [a, b] = [field(10, 'CAPTION', 'A'), field(11, 'CAPTION', 'B')]
  const [text, number, check, wrap] = [
    field(1, 'TEXT'),
    field(2, 'NUMERIC'),
    field(3, 'CHECK'),
    field(4, 'ZEILENUMBRUCH'),
  ]
  expect(shape(a, text, wrap, number, b, check)).toEqual([
    ['A', [1], [2]],
    ['B', [3]],
  ])
  expect(shape(text, a)).toEqual([
    ['', [1]],
    ['A', []],
  ])
  expect(shape()).toEqual([])
})
