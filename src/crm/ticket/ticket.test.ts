// @vitest-environment node
import { expect, test } from 'vitest'
import { checkListChanges } from './checkList.ts'

test('what was ticked and unticked is told by the points, not by their marks', () => {
  const stored = [
    { id: 91, lookupId: 3 },
    { id: 92, lookupId: 5 },
  ]
  expect(checkListChanges([{ id: 1 }, { id: 3 }], stored)).toEqual({ check: [1], uncheck: [5] })
  expect(checkListChanges(stored, stored)).toEqual({ check: [], uncheck: [] })
  expect(checkListChanges(undefined, undefined)).toEqual({})
})
