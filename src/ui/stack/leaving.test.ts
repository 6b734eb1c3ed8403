import { act, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { closeNotice } from '../../core/notify.ts'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { forgetInput, restoreInput, shareUnsavedInput, useKeptInput } from './leaving.ts'

/** The entries whose tabs are still open. */
const held = new Set<string>()
let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
  const request = async (name: string, ...rest: unknown[]) => {
    const run = rest.at(-1) as (lock: object | null) => unknown
    if (rest.length > 1) await run(held.has(name) ? null : {})
  }
  Object.assign(navigator, { locks: { request } })
})
afterAll(() => session.stop())
beforeEach(() => {
  forgetInput()
  closeNotice()
  localStorage.clear()
  held.clear()
})

test.each([
  ['returns to its field for the same user', 'anna', false, 'Dichtung'],
  ['is removed for another user', 'ben', false, undefined],
  ['stays in a tab that is still open', 'anna', true, undefined],
])('a text %s after the browser has closed', async (_, user, isOpen, expected) => {
  restoreInput('anna')
  const stop = shareUnsavedInput()
  const { result } = await session.open(() => useKeptInput<{ comment: string }>('comment', true))
  act(() => result.current.tools.keep({ comment: 'Dichtung' }))
  const stored = localStorage.getItem(localStorage.key(0)!)!
  stop()
  act(forgetInput)
  localStorage.setItem('unsaved-words closed', stored)
  if (isOpen) held.add('unsaved-words closed')

  const again = await session.open(() => useKeptInput<{ comment: string }>('comment', true))
  act(() => restoreInput(user))
  await waitFor(() => expect('unsaved-words closed' in localStorage).toBe(isOpen))
  expect(again.result.current.tools.input?.comment).toBe(expected)
  expect(again.result.current.messages.some((text) => text.includes('Dichtung'))).toBe(!!expected)
})
