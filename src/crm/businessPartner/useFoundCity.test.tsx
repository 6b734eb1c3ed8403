import { act, renderHook, waitFor } from '@testing-library/react'
import { FormProvider, useForm } from 'react-hook-form'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { createOpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { useFoundCity } from './useFoundCity.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

/** Opens a form with a postal code of Wismar. */
async function open(city: string) {
  const { wrapper: Session } = session
  const openEntries = createOpenEntries()
  let form!: ReturnType<typeof useForm<{ city: string; postalCode: string }>>
  const { result } = renderHook(() => useFoundCity('city', 'postalCode'), {
    wrapper: function Form({ children }) {
      form = useForm({ defaultValues: { city, postalCode: '23966' } })
      return (
        <Session>
          <OpenEntriesContext value={openEntries}>
            <FormProvider {...form}>{children}</FormProvider>
          </OpenEntriesContext>
        </Session>
      )
    },
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  return {
    form,
    openEntries,
    /** Types a postal code and leaves its field. */
    type: (postalCode: string) =>
      act(() => {
        form.setValue('postalCode', postalCode)
        result.current[1]()
      }),
    expectCity: (city: string) => waitFor(() => expect(form.getValues('city')).toBe(city)),
  }
}
/** Waits until an answer would have arrived. */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 300)))

test('the stored postal code fills in no city when the user only passes its field', async () => {
  const { type, expectCity } = await open('')
  type('23966')
  await settle()
  await expectCity('')
  type('77694')
  await expectCity('Kehl')
})

test('another postal code replaces the city of the previous one, stored or filled in, but no other', async () => {
  const { form, type, expectCity } = await open('Wismar')
  type('77694')
  await expectCity('Kehl')
  type('23966')
  await expectCity('Wismar')
  act(() => form.setValue('city', ''))
  await settle()
  await expectCity('')
  act(() => form.setValue('city', 'Wismar-Süd'))
  type('77694')
  await settle()
  await expectCity('Wismar-Süd')

  act(() => form.setValue('city', 'Kehl'))
  type('00000')
  await settle()
  await expectCity('Kehl')
  type('23966')
  await expectCity('Wismar')
})

test('a save waits for the city, but not for long', async () => {
  const { form, type, openEntries } = await open('Wismar')
  type('77694')
  await act(openEntries.settle)
  expect(form.getValues('city')).toBe('Kehl')

  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const gaveUp = vi.fn()
  openEntries.add({ isComing: true })
  void openEntries.settle().then(gaveUp)
  await vi.advanceTimersByTimeAsync(1000)
  expect(gaveUp).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(4000)
  expect(gaveUp).toHaveBeenCalledWith(true)
  vi.useRealTimers()
})
