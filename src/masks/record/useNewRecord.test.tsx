/*
 * Checks where a new record gets its initial values: from a template record, the form's defaults
 * or preset fields. Both tests render the hook in a test session and look at its values; the
 * second also follows `isComing` through several renders.
 */
import { renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { startTestSession } from '../../data/testSession.tsx'
import { useMaskConfig } from '../mask.tsx'
import { COMING, defineForm } from './form.ts'
import { partnerWithContact } from './linkedRecords.ts'
import { useNewRecord } from './useNewRecord.ts'

const taskForm = defineForm({
  entity: 'task',
  fields: { id: null, title: null, note: null, ...partnerWithContact },
  tabs: [],
})

test.each([
  ['note', 'notizText'],
  ['callMemo', 'notiz'],
] as const)(
  'a task created from a %s takes over its texts and its company, whose main contact replaces a missing one',
  async (entity, text) => {
    const { sandbox, wrapper, stop } = await startTestSession()
    const customer = sandbox.store(1).all('customer')[0]!
    // The original names a company but no contact. Its text is in a different server field for
    // each entity, hence `text`.
    sandbox.controls.put(entity, {
      code: 900,
      titel: 'Pumpe steht',
      [text]: 'Seit heute',
      sDObjType: 'KUNDE',
      sDObjMemberCode: customer.code,
    })
    const { result } = renderHook(
      () => useNewRecord(taskForm, useMaskConfig({ entity: 'task', id: 'new', template: { entity, id: 900 } })),
      { wrapper },
    )
    // The template is loaded asynchronously, so the values are not there on the first render.
    await waitFor(() => expect(result.current?.values.businessPartnerId).toBe(customer.code))
    expect(result.current.values).toMatchObject({
      title: 'Pumpe steht',
      note: 'Seit heute',
      contactId: customer.hauptansprechpartnerCode,
    })
    await stop()
  },
)

test('a new record is complete when all its initial values are known, whatever their source', async () => {
  const { wrapper, stop } = await startTestSession()
  const { result, rerender } = renderHook(
    ({ status, ...props }) => {
      // The form is defined during rendering so that each rerender passes its own status to the
      // defaults.
      const form = defineForm({
        entity: 'task',
        fields: { id: null, title: null, status: null },
        useDefaults: () => ({ title: 'Neu', status }),
        tabs: [],
      })
      return useNewRecord(form, useMaskConfig({ entity: 'task', id: 'new', ...props }))
    },
    {
      wrapper,
      initialProps: { status: COMING as unknown } as { status: unknown; id?: number; params?: Record<string, string> },
    },
  )
  await waitFor(() => expect(result.current).toMatchObject({ isComing: true, values: { title: 'Neu' } }))
  // The COMING marker itself must not end up among the values.
  expect(result.current.values.status).toBeUndefined()
  // Undefined is a final answer, unlike COMING: the field has no default and nothing is left to
  // wait for.
  rerender({ status: undefined })
  expect(result.current.isComing, 'there is none').toBe(false)
  // The id overrides 'new' in the config, so the pending default no longer matters.
  rerender({ status: COMING, id: 900 })
  expect(result.current.isComing, 'the record is stored').toBe(false)
  // These props replace the earlier ones, so the record is new again. The preset supplies the
  // status, and the default that is still coming does not hold up the form.
  rerender({ status: COMING, params: { presetFields: '{"status":"OFFEN"}' } })
  expect(result.current).toMatchObject({ isComing: false, values: { status: 'OFFEN' } })
  await stop()
})
