/*
 * Runs the hook in a test session and checks what the user is told when a save goes through but
 * its answer does not arrive.
 */
import { act } from '@testing-library/react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { useChangeRecord } from './useChangeRecord.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('a change whose answer was lost counts as stored, so that nobody repeats it at the next record', async () => {
  const { result } = await session.open(() => useChangeRecord({ entity: 'task' }))
  session.sandbox.controls.fault({ on: 'upsertAufgabe', lost: true })
  await act(() => result.current.tools(1, { status: 'ERLEDIGT' }))
  // The hook's `find` reads the status that is already stored, so no error appears.
  expect(result.current.messages).toEqual([])
})
