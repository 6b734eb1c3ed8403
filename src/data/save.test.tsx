/*
 * Runs saves through useDataMutation in a test session and compares the result of the save with
 * the sandbox's store and with the events and messages on the page. One session serves all tests,
 * so stored records carry over from test to test, while faults and the notice are cleared after
 * each. Tests that count or compare records therefore take the state before the change first.
 * Faults are set after the hook is open and before the save that should meet them.
 */
import { act } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { closeNotice } from '../core/notify.ts'
import type { AnyRecord } from './request.ts'
import { mapInputToApi, type RelationInput, useDataMutation } from './save.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())
// The void matters: Vitest calls a function returned from beforeEach as cleanup, and a spy is a
// function.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
// A fault with times left over would otherwise hit the next test.
afterEach(() => {
  session.sandbox.faults.clear()
  closeNotice()
})

const stored = (entity: string, id: unknown) => session.sandbox.store(1).get(entity, id)!

/**
 * The hook's first element is the save function, which the tests call as result.current.tools.
 */
const openMask = () =>
  session.open(() => useDataMutation({ entity: 'customer', responseData: { id: null, name: null } })[0])

it("sends the changes with the server's field names and notifies the page", async () => {
  const { result, events } = await openMask()
  const answer = await act(() =>
    result.current.tools(
      {
        id: 6,
        name: 'Neu GmbH',
        city: undefined,
        mainContact: { id: 5 },
        customFieldList: [{ key: 501, value: 'x' }],
      },
      { relations: { bankAccounts: { addModify: [{ iBAN: 'DE02120300000000202051' }] } } },
    ),
  )
  expect(answer.saved).toMatchObject({ id: 6, name: 'Neu GmbH' })
  // The undefined city was dropped from the input, so the stored ort is still a string. The custom
  // field list is sent although it is nested; other nested records are not.
  expect(stored('customer', 6)).toMatchObject({
    name: 'Neu GmbH',
    ort: expect.any(String),
    customFields: [{ key: 501 }],
  })
  expect(stored('customer', 6).bankverbindungen).toMatchObject([{ iBAN: 'DE02120300000000202051' }])
  // isNew is false because the input has an id.
  expect(events).toMatchObject([{ type: 'upsert', entity: 'customer', data: answer.saved, isNew: false }])
})

it('translates related records and keeps those without changes', async () => {
  const { result } = await session.open(
    () => useDataMutation({ entity: 'appointment', responseData: { appointmentAttendeeList: [{ userId: null }] } })[0],
  )
  const save = async (appointmentAttendeeList: RelationInput) => {
    const { saved } = await act(() => result.current.tools({ id: 1 }, { relations: { appointmentAttendeeList } }))
    return saved?.appointmentAttendeeList.map(({ id, userId }: AnyRecord) => [id, userId])
  }
  // An empty add changes nothing and returns the current attendees, with their ids, which are
  // selected without being requested.
  const before = (await save({ add: [] })) ?? []
  const after = (await save({ add: [{ userId: 4 }] })) ?? []
  expect(after).toEqual([...before, [expect.any(Number), 4]])
  // The last row of after is the new attendee, and its first element is the id to remove. This
  // also restores the appointment.
  expect(await save({ remove: [after.at(-1)![0]] })).toEqual(before)
})

it('names the field that the server refuses', async () => {
  const { result, events } = await openMask()
  session.sandbox.controls.fault({ on: 'upsertKunde', code: 'BzObject_NumberAlreadyExist', property: 'NUMMER' })
  const { saved, failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
  expect(saved).toBeUndefined()
  expect(failed?.errors).toMatchObject([{ code: 'BzObject_NumberAlreadyExist', property: 'number' }])
  // The form shows the error beside the field.
  expect(result.current.messages).toEqual([])
  expect(events).toEqual([])
})

// The last value is the number of parsed errors. A status of 500 is no GraphQL error, so the list
// stays empty, but the user gets one message either way.
it.each([
  ['the server fails', { status: 500 }, 0],
  ['the record is refused', { code: 'KAPUTT' }, 1],
])('shows a message when %s', async (_, fault, objections) => {
  const { result } = await openMask()
  session.sandbox.controls.fault({ on: 'upsertKunde', ...fault })
  const { failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
  expect(failed?.errors).toHaveLength(objections)
  expect(result.current.messages).toHaveLength(1)
})

it('does not send a change again whose answer was lost, if the server has stored it', async () => {
  const { result } = await openMask()
  const count = () => session.sandbox.store(1).all('customer').length
  const before = count()
  let isAway = false
  // Returns the first customer beyond those counted at the start, or undefined if none was added.
  const find = async () => {
    if (isAway) throw new Error('502')
    return session.sandbox.store(1).all('customer')[before]
  }
  const create = () => act(() => result.current.tools({ name: 'Neu' }, { find }))
  session.sandbox.controls.fault({ on: 'upsertKunde', lost: true, times: 2 })
  expect((await create()).saved, 'found at once').toMatchObject({ name: 'Neu' })
  expect(result.current.messages).toEqual([])
  // Brings the count back to before, so that the same index finds the next new customer. The
  // second lost answer is still to come.
  session.sandbox.store(1).remove('customer', session.sandbox.store(1).all('customer')[before]!.code)

  isAway = true
  expect((await create()).failed).toBeTruthy()
  // The second attempt was stored but its answer was lost; this third one must not send again
  // while find fails. The final count of before + 1 proves that only one record was created.
  expect((await create()).failed, 'not sent before the server says whether it is stored').toBeTruthy()
  isAway = false
  expect((await create()).saved, 'found by the next attempt').toMatchObject({ name: 'Neu' })
  expect(count()).toBe(before + 1)
})

it('shows a message when the token has expired and cannot be renewed', async () => {
  const { result } = await openMask()
  session.sandbox.controls.expireTokens()
  session.sandbox.controls.fault({ on: '/api/Auth/RefreshToken', status: 500, times: 3 })
  const { failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
  expect(failed).toBeTruthy()
  expect(result.current.messages).toHaveLength(1)
})

it('drops unknown fields, and nested records unless they are requested', () => {
  const mainContact = { __typename: 'Ansprechpartner', id: 5 }
  // A null is kept and empties the field, while undefined means no change. The key toString shows
  // that inherited names do not pass as fields.
  const input = { __typename: 'Kunde', name: 'A', city: undefined, short: null, mainContact, toString: 1 }
  expect(mapInputToApi('customer', input)).toEqual({ name: 'A', kuerzel: null })
  // Inside the nested record only __typename is removed; its names are not translated, so id stays
  // id.
  expect(mapInputToApi('customer', input, true)).toEqual({
    name: 'A',
    kuerzel: null,
    hauptansprechpartner: { id: 5 },
  })
})
