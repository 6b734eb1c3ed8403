// @vitest-environment node
import { expect, test } from 'vitest'
import { checkListChanges, withPoint } from './checkList.ts'

test('compares checklist items by the id of the item, not of the stored mark', () => {
  const stored = [
    { id: 91, lookupId: 3 },
    { id: 92, lookupId: 5 },
  ]
  // Stored marks stand for points 3 and 5. Point 3 is in both lists, so only 1 is new and 5 is
  // gone.
  expect(checkListChanges([{ id: 1 }, { id: 3 }], stored)).toEqual({ check: [1], uncheck: [5] })
  expect(checkListChanges(stored, stored)).toEqual({ check: [], uncheck: [] })
  // Without current values the result has no lists at all, unlike the empty lists above.
  expect(checkListChanges(undefined, undefined)).toEqual({})
})

test('a click on one item keeps the marks of others, also of those that are no longer offered', () => {
  const stored = [
    { id: 91, lookupId: 3 },
    { id: 92, lookupId: 5 },
  ]
  expect(withPoint(stored, { id: 1 }, true)).toEqual([...stored, { id: 1 }])
  // Point 5 removes the mark with id 92, because the match goes through `lookupId`.
  expect(withPoint(stored, { id: 5 }, false)).toEqual([stored[0]])
})
