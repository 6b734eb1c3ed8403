import { act, render, screen, waitFor } from '@testing-library/react'
import { FormProvider, useForm } from 'react-hook-form'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { AccessGroups } from './AccessGroups.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('a project shows the groups of its parent, and its own again without one', async () => {
  const { wrapper: Session } = session
  let form!: ReturnType<typeof useForm<FormValues>>
  function Form() {
    form = useForm<FormValues>({ defaultValues: { parentProject: null, projectAccessGroups: [{ id: 1 }] } })
    return (
      <FormProvider {...form}>
        <AccessGroups />
      </FormProvider>
    )
  }
  render(
    <Session>
      <Form />
    </Session>,
  )
  /** Whether the first group is chosen, and how many are. */
  const checked = () => {
    const boxes = screen.getAllByRole<HTMLInputElement>('checkbox').map((box) => box.checked)
    return [boxes[0], boxes.filter(Boolean).length]
  }
  await waitFor(() => expect(checked()).toEqual([true, 1]))
  const choose = (parentProject: FormValues | null) => act(() => form.setValue('parentProject', parentProject))
  choose({ id: 7, name: 'Halle', projectAccessGroups: [{ id: 2 }, { id: 3 }] })
  expect(checked()).toEqual([false, 2])
  choose({ id: 8, name: 'Lager', projectAccessGroups: null })
  expect(checked()).toEqual([false, 0])
  choose(null)
  expect(checked()).toEqual([true, 1])
})
