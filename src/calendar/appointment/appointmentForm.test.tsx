import { renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { appointmentForm } from './appointmentForm.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('an appointment leaves the calendar of its owner if they are removed from the copy of another attendee', async () => {
  const { sandbox, wrapper: Session } = session
  const teilnehmer = [1, 2, 3].map((code) => ({ code, benutzerCode: code }))
  const put = (values: object) => sandbox.controls.put('appointment', { titel: 'Vertretung', teilnehmer, ...values })
  put({ code: 9001, benutzerCode: 1, parentCode: 0 })
  put({ code: 9002, benutzerCode: 2, parentCode: 9001 })
  const { result } = renderHook(() => appointmentForm.useSave!({ entity: 'appointment' } as never, appointmentForm), {
    wrapper: ({ children }) => (
      <Session>
        <DialogsProvider>{children}</DialogsProvider>
      </Session>
    ),
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  const without = async (...users: number[]) => {
    const attendees = teilnehmer.map(({ code }) => ({ id: code, userId: code }))
    const stored = { id: 9002, parentId: 9001, userId: 2, appointmentAttendeeList: attendees }
    const values = { ...stored, appointmentAttendeeList: attendees.filter(({ userId }) => !users.includes(userId)) }
    expect(await result.current({ mask: {} as never, values, stored })).toHaveProperty('saved')
    const appointments = sandbox.store(1).all('appointment')
    return appointments.flatMap(({ titel, benutzerCode }) => (titel === 'Vertretung' && benutzerCode) || [])
  }
  expect(await without(3)).toEqual([1, 2])
  expect(await without(1, 3)).toEqual([2])
})
