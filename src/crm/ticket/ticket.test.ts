// @vitest-environment node
import { expect, test } from 'vitest'
import { checkListChanges } from './checkList.ts'
import { insiders, outsiders } from './people.ts'

test('what was ticked and unticked is told by the points, not by their marks', () => {
  const stored = [
    { id: 91, lookupId: 3 },
    { id: 92, lookupId: 5 },
  ]
  expect(checkListChanges([{ id: 1 }, { id: 3 }], stored)).toEqual({ check: [1], uncheck: [5] })
  expect(checkListChanges(stored, stored)).toEqual({ check: [], uncheck: [] })
  expect(checkListChanges(undefined, undefined)).toEqual({})
})

test('everybody around a ticket is offered once: whom it names first, nobody who has left', () => {
  const person = (id: number, displayName: string, layedOff = false) => ({ id, displayName, layedOff })
  const [anna, bert, carl] = [person(1, 'Anna'), person(2, 'Bert'), person(3, 'Carl', true)]
  expect(insiders({ creator: anna, editor1: anna, editor2: bert })).toEqual([anna, bert])
  expect(outsiders([carl, bert, anna, null], carl)).toEqual([carl, anna, bert])
  expect(outsiders([bert, carl], null)).toEqual([bert])
})
