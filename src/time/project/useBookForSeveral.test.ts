import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import { useBookForSeveral } from './useBookForSeveral.ts'

const booked: number[] = []
const asked: (string | undefined)[] = []
let open = 0
let isAnswering = false
const find: FormSaveResult['find'] = async (name) => {
  asked.push(name)
  expect(++open, 'one question at a time').toBe(1)
  await new Promise((answered) => setTimeout(answered))
  open--
  return name === 'Ben' ? 'unknown' : 'missing'
}
vi.mock('../../core/user.tsx', () => ({ useUser: () => ({}) }))
vi.mock('../../core/settings/SettingsProvider.tsx', () => ({ useSetting: () => ({ value: true }) }))
vi.mock('../../data/permissions.ts', () => ({ permissionRules: { canEditTimeTracking: () => true } }))
vi.mock('../../masks/saving/useUpsert.ts', () => ({
  useUpsert: () => async (change: FormChange) => {
    booked.push(change.values.userId)
    return isAnswering ? { saved: { id: 9 } } : { failed: { error: new Error('502'), errors: [] }, find }
  },
}))

test('asks about each person whose entry may be stored, and books only the missing ones again', async () => {
  const mask = { isCreateMode: true, params: {} } as MaskConfig
  const { result } = renderHook(() => useBookForSeveral(mask, {} as FormDefinition))
  const users = ['Anna', 'Ben', 'Carla'].map((displayName, index) => ({ id: index + 1, displayName }))
  const save = () => result.current({ mask, values: { users }, stored: {} })
  const first = await save()
  isAnswering = true
  booked.length = 0
  const second = await save()
  expect(second.left).toEqual({ users: [users[1]] })
  expect([first.find, second.find], 'the form knows that entries may be stored').not.toContain(undefined)
  expect([asked, booked]).toEqual([
    ['Anna', 'Ben', 'Carla'],
    [1, 3],
  ])
})
