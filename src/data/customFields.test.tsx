import { renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { CustomFieldsProvider, customFieldValue, useCustomFields } from './customFields.tsx'
import { customFieldKey, useCustomFieldsContext } from './customFieldsContext.ts'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
  const customFields = (value: string) => [{ __typename: 'CustomField', key: 505, value }]
  for (const [code, value] of [
    [11, '30'],
    [12, '4'],
    [13, '"7"'],
  ] as const)
    session.sandbox.controls.put('customer', { code, customFields: customFields(value) })
})
afterAll(() => session.stop())

it('are loaded with their options, without the types that only the server uses', async () => {
  session.sandbox.controls.put('customFieldDefinition', {
    code: 599,
    tableType: 'KUNDEN',
    fieldType: 'LINK',
    name: 'Verweis',
    fieldNumber: 99,
  })
  const { result } = renderHook(
    () => [useCustomFields({ entity: 'customer' }), useCustomFields({ entity: 'contact' })],
    {
      wrapper: session.wrapper,
    },
  )
  await waitFor(() => expect(result.current?.[0]?.length).toBeGreaterThan(0))
  const [fields, none] = result.current
  expect(fields!.map(({ fieldType }) => fieldType)).not.toContain('LINK')
  expect(fields!.find(({ fieldType }) => fieldType === 'RADIO')).toMatchObject({
    name: 'Potenzial',
    options: ['hoch', 'mittel', 'gering'],
  })
  // Custom fields for contacts exist only per kind of company.
  expect(none).toEqual([])
})

it('filter and sort a list like other fields', async () => {
  const { result } = renderHook(
    () => {
      const field = useCustomFieldsContext().customFields.find(({ id }) => id === 505)!
      const list = useDataProvider({
        untyped: true,
        entity: 'customer',
        data: { customFieldList: [{ key: null, value: null }] },
        filter: [{ [customFieldKey(field)]: { $ne: null } }],
        sort: [{ field: customFieldKey(field), direction: 'ASCENDING' }],
      })
      return list.data.map((row) => row && [row.id, customFieldValue(row, field)])
    },
    {
      wrapper: ({ children }) =>
        session.wrapper({ children: <CustomFieldsProvider entity="customer">{children}</CustomFieldsProvider> }),
    },
  )
  await waitFor(() =>
    expect(result.current).toEqual(
      expect.arrayContaining([
        [11, 30],
        [12, 4],
        [13, '7'],
      ]),
    ),
  )
})

it.each([
  ['12', 12],
  ['true', true],
  ['["a"]', ['a']],
  ['abc', 'abc'],
  [null, undefined],
])('a stored %s is read as %o', (value, expected) =>
  expect(customFieldValue({ customFieldList: [{ key: '5', value }] }, { id: 5 })).toEqual(expected),
)
