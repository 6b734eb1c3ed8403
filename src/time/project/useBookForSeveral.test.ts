import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type MaskConfig, maskOfStored } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition } from '../../masks/record/form.ts'
import { useBookForSeveral } from './useBookForSeveral.ts'

const booked: number[] = []
const changed: unknown[] = []
const failed = { error: new Error('502'), errors: [] }
vi.mock('../../core/user.tsx', () => ({ useUser: () => ({}) }))
vi.mock('../../core/settings/SettingsProvider.tsx', () => ({ useSetting: () => ({ value: true }) }))
vi.mock('../../data/permissions.ts', () => ({ permissionRules: { canEditTimeTracking: () => true } }))
vi.mock('../../masks/saving/useUpsert.ts', () => ({
  useUpsert: () => async (change: FormChange) => {
    const { isCreateMode: isNew, id } = change.mask
    const { user, userId } = change.values
    if (isNew) booked.push(userId)
    else changed.push([id, userId])
    return isNew && userId > 1 ? { failed, find: async () => ({ id: 10 * userId, user }) } : { saved: { id: 9 } }
  },
}))

test('books one entry for each person, and keeps those in the form whose entry failed', async () => {
  const mask = { isCreateMode: true, params: {} } as MaskConfig
  const { result } = renderHook(() => useBookForSeveral(mask, {} as FormDefinition))
  const users = ['Anna', 'Ben', 'Carla'].map((displayName, index) => ({ id: index + 1, displayName }))
  const { left, find } = await result.current({ mask, values: { users }, stored: {} })
  expect(booked).toEqual([1, 2, 3])
  expect(left).toEqual({ users: users.slice(1) })

  // The server has stored both without an answer, and the user has added Anna again.
  const stored = await find!()
  await result.current({ mask: maskOfStored(mask, 20), values: { users }, stored: stored as object })
  expect([booked, changed]).toEqual([
    [1, 2, 3, 1],
    [
      [20, 2],
      [30, 3],
    ],
  ])
})
