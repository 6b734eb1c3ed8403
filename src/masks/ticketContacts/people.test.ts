// @vitest-environment node
import { expect, test } from 'vitest'
import { insiders, outsiders } from './people.ts'

test("lists each person once, the ticket's contact first, without former employees", () => {
  const person = (id: number, displayName: string, layedOff = false) => ({ id, displayName, layedOff })
  const [anna, bert, carl] = [person(1, 'Anna'), person(2, 'Bert'), person(3, 'Carl', true)]
  expect(insiders({ creator: anna, editor1: anna, editor2: bert })).toEqual([anna, bert])
  expect(outsiders([carl, bert, anna, null], carl)).toEqual([carl, anna, bert])
  expect(outsiders([bert, carl], null)).toEqual([bert])
})
