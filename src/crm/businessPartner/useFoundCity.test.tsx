import { act, renderHook, waitFor } from '@testing-library/react'
import { FormProvider, useForm } from 'react-hook-form'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { useFoundCity } from './useFoundCity.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

/** Opens a form with a postal code of Wismar. */
async function open(city: string) {
  const { wrapper: Session } = session
  let form!: ReturnType<typeof useForm<{ city: string; postalCode: string }>>
  const { result } = renderHook(() => useFoundCity('city', 'postalCode'), {
    wrapper: function Form({ children }) {
      form = useForm({ defaultValues: { city, postalCode: '23966' } })
      return (
        <Session>
          <FormProvider {...form}>{children}</FormProvider>
        </Session>
      )
    },
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  return {
    form,
    /** Leaves the field of the postal code. */
    type: (postalCode: string) => act(() => result.current[1](postalCode)),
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
