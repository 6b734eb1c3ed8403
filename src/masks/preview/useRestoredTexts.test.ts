import { useForm } from 'react-hook-form'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import type { FormValues } from '../record/values.ts'
import { useEditorPlace } from '../saving/useRecordEditor.ts'
import { useRestoredTexts } from './useRestoredTexts.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test.each([
  ['is saved', 'Ventil', 'Ventil klemmt', false],
  ["does not replace a colleague's text", 'Pumpe', 'Pumpe', true],
])('a title that was waiting when the browser closed %s', async (_, title, expected, isTold) => {
  const { result: kept } = await session.open(() => useEditorPlace('note 7'))
  const typed = { title: 'Ventil klemmt' }
  kept.current.tools.texts.keep({ text: typed.title, typed, before: { title: 'Ventil' } })

  const save = vi.fn(async () => {})
  const { result } = await session.open(() => {
    const stored = { title }
    const form = useForm<FormValues>({ defaultValues: stored })
    useRestoredTexts(useEditorPlace('note 7'), form, stored, save)
    return form
  })
  expect(result.current.tools.getValues('title')).toBe(expected)
  expect(save).toHaveBeenCalledOnce()
  expect(result.current.messages.some((text) => text.includes('Ventil klemmt'))).toBe(isTold)
  expect(kept.current.tools.texts.get()).toBeUndefined()
})
