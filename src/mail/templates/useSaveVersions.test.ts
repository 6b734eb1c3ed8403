/*
 * Checks that `useSaveVersions` can be repeated after a lost answer without creating a language
 * twice. The mocks stand for a small server: `stored` keeps the created versions, and two switches
 * make its answers or its reads fail.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormDefinition } from '../../masks/record/form.ts'
import { useSaveVersions } from './useSaveVersions.ts'

const stored: AnyRecord[] = []
let [isAnswering, isReadable] = [true, true]
const lost = { failed: { error: new Error('502'), errors: [] } }
// Vitest moves these mocks above the imports. That works because the variables are read only when
// the mocked functions run.
vi.mock('../../data/save.ts', () => ({
  useDataMutation: () => [
    async (version: AnyRecord) => {
      const saved = { ...version, id: version.id ?? `new ${stored.length}` }
      // Stored even when the answer is then reported as lost, which is the case under test.
      if (!version.id) stored.push(saved)
      return isAnswering ? { saved } : lost
    },
  ],
}))
vi.mock('../../data/readRecords.ts', () => ({
  useReadRecords: () => async () => {
    if (!isReadable) throw new Error('502')
    return [{ id: 'main', childs: stored }]
  },
}))
vi.mock('../../masks/saving/useUpsert.ts', () => ({ useUpsert: () => async () => ({ saved: { id: 'main' } }) }))

test('a new language is created once, although the answer to its save was lost', async () => {
  const { result } = renderHook(() => useSaveVersions({} as MaskConfig, {} as FormDefinition))
  const template = { id: 'main', name: 'Angebot', childs: [] }
  const values = { ...template, childs: [{ languageCode: 1, subject: 'Offer', body: '' }] }
  const save = () => result.current({ mask: {} as MaskConfig, values, stored: template })
  isAnswering = false
  expect(await save()).toEqual(lost)
  isReadable = false
  expect(await save(), 'the server is still away').toEqual(lost)
  // This attempt reads the id `new 0` for language 1 and sends it along, so the mock adds no
  // second entry.
  isAnswering = isReadable = true
  expect(await save()).toEqual({ saved: { id: 'main' } })
  expect(stored).toHaveLength(1)
})
