import { renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { startTestSession } from '../../data/testSession.tsx'
import { MaskContextProvider, useMaskConfig } from '../mask.tsx'
import { useLostPartner } from './useLostPartner.ts'

test.each(['businessPartner', 'businessPartnerContactCombined.businessPartner'])(
  'a company that was deleted unseen is removed from %s of a new record',
  async (field) => {
    const { wrapper: Session, sandbox, stop } = await startTestSession()
    const NewRecord = ({ children }: { children: ReactNode }) => (
      <MaskContextProvider value={useMaskConfig({ entity: 'note' })}>{children}</MaskContextProvider>
    )
    const setValue = vi.fn()
    const data = { __typename: 'Kunde', id: 9, name: 'Bald fort GmbH' }
    const getValues = ((name: string) =>
      name === field ? { id: 9, businessPartnerType: 'KUNDE', data } : undefined) as never
    const { result } = renderHook(() => useLostPartner({ getValues, setValue }), {
      wrapper: ({ children }) => (
        <Session>
          <NewRecord>{children}</NewRecord>
        </Session>
      ),
    })
    await waitFor(() => expect(result.current).toBeTruthy())
    expect(await result.current()).toBe(false)
    sandbox.store(1).remove('customer', 9, 2)
    expect(await result.current()).toBe(true)
    expect(setValue).toHaveBeenCalledWith(field, null, { shouldDirty: true })
    await stop()
  },
)
