// @vitest-environment node
import { expect, test } from 'vitest'
import { checkListChanges } from './checkList.ts'

test('compares checklist items by the id of the item, not of the stored mark', () => {
  const stored = [
    { id: 91, lookupId: 3 },
    { id: 92, lookupId: 5 },
  ]
  expect(checkListChanges([{ id: 1 }, { id: 3 }], stored)).toEqual({ check: [1], uncheck: [5] })
  expect(checkListChanges(stored, stored)).toEqual({ check: [], uncheck: [] })
  expect(checkListChanges(undefined, undefined)).toEqual({})
})
