import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition } from '../../masks/record/form.ts'
import { useBookForSeveral } from './useBookForSeveral.ts'

const booked: number[] = []
const failed = { error: new Error('502'), errors: [] }
vi.mock('../../core/user.tsx', () => ({ useUser: () => ({}) }))
vi.mock('../../core/settings/SettingsProvider.tsx', () => ({ useSetting: () => ({ value: true }) }))
vi.mock('../../data/permissions.ts', () => ({ permissionRules: { canEditTimeTracking: () => true } }))
vi.mock('../../masks/saving/useUpsert.ts', () => ({
  useUpsert: () => async (change: FormChange) => {
    booked.push(change.values.userId)
    return change.values.userId === 2 ? { failed, find: async () => ({ id: 9 }) } : { saved: { id: 9 } }
  },
}))

test('books one entry for each person, and keeps those in the form whose entry failed', async () => {
  const mask = { isCreateMode: true, params: {} } as MaskConfig
  const { result } = renderHook(() => useBookForSeveral(mask, {} as FormDefinition))
  const users = ['Anna', 'Ben', 'Carla'].map((displayName, index) => ({ id: index + 1, displayName }))
  const answer = await result.current({ mask, values: { users }, stored: {} })
  expect(booked).toEqual([1, 2, 3])
  expect(answer).toEqual({ failed, left: { users: [users[1]] } })
})
