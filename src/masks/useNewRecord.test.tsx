import { renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { startTestSession } from '../data/testSession.tsx'
import { defineForm } from './form.ts'
import { partnerWithContact } from './linkedRecords.ts'
import { useMaskConfig } from './mask.tsx'
import { useNewRecord } from './useNewRecord.ts'

const taskForm = defineForm({ entity: 'task', fields: { id: null, ...partnerWithContact }, tabs: [] })

test('what is made from a record that names nobody begins with the main contact of its company', async () => {
  const { sandbox, wrapper, stop } = await startTestSession()
  const customer = sandbox.store(1).all('customer')[0]!
  sandbox.controls.put('note', { code: 900, sDObjType: 'KUNDE', sDObjMemberCode: customer.code })
  const { result } = renderHook(
    () => useNewRecord(taskForm, useMaskConfig({ entity: 'task', id: 'new', template: { entity: 'note', id: 900 } })),
    { wrapper },
  )
  await waitFor(() => expect(result.current?.values.businessPartnerId).toBe(customer.code))
  expect(result.current.values.contactId).toBe(customer.hauptansprechpartnerCode)
  await stop()
})
