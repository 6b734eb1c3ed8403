/*
 * Renders the bookings hook on a real draft and chooses two values for the empty last row in one
 * `act`, before the hook can render again; both must land in the same booking.
 */
import { act, renderHook } from '@testing-library/react'
import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { DraftProvider, useDraftContext } from '../../document/DraftContext.tsx'
import { Draft } from '../../document/draft.ts'
import { useBookings } from './useBookings.ts'

vi.mock('../../../masks/mask.tsx', () => ({ useMask: () => ({ data: undefined }) }))

test('choices that arrive together complete one new booking', async () => {
  const document = { positionList: [] }
  // No answer ever arrives, so the rows checked below come from the draft's own changes.
  const never = () => new Promise<never>(() => {})
  const draft = new Draft(document, { send: never, read: async () => document, renew: async () => document })
  const { result } = renderHook(
    () => {
      const { hold } = useDraftContext()
      useEffect(() => hold(draft), [hold])
      return useBookings({ id: 1, name: 'Wareneingang' }, false)
    },
    { wrapper: DraftProvider },
  )
  // Both calls use this key, although the first one already makes the hook choose another.
  const { actions, newKey } = result.current
  act(() => {
    actions.choose(newKey, 'konto', { id: 2, name: 'Fremdleistungen' })
    actions.choose(newKey, 'kostenstelle', { id: 3, name: 'Montage' })
  })
  expect(draft.rows).toMatchObject([{ konto: { id: 2 }, kostenstelle: { id: 3 } }])
  expect(result.current.rows).toHaveLength(2)
})
