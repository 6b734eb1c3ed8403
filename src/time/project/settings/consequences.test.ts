import { expect, test } from 'vitest'
import { linkedChanges } from './consequences.ts'
import { assignmentNames, fieldsOfForm } from './fieldSettings.ts'

const flags = (...on: string[]) =>
  Object.fromEntries(assignmentNames.map((name) => [name, on.includes(name)])) as Parameters<typeof fieldsOfForm>[0]
const shownWith = (shown: string[], mandatory: string[]) => {
  const form = fieldsOfForm(flags(...shown), flags(...mandatory)).shown
  return assignmentNames.filter((name) => form[name])
}

test.each([
  ['shown', 'customer', false, { shown: {}, mandatory: { customer: false } }],
  ['shown', 'contract', false, { shown: { position: false }, mandatory: { contract: false, position: false } }],
  ['shown', 'projectProcess', true, { shown: { project: true } }],
  ['mandatory', 'position', true, { shown: { position: true, contract: true }, mandatory: { contract: true } }],
  ['mandatory', 'projectProcess', true, { shown: { projectProcess: true, project: true }, mandatory: {} }],
  ['mandatory', 'contract', false, { mandatory: { position: false } }],
  ['mandatory', 'ticket', false, {}],
] as const)('%s %s %s', (column, field, isOn, expected) => expect(linkedChanges(column, field, isOn)).toEqual(expected))

test('the form shows every mandatory field, and no child field without its parent', () => {
  expect(shownWith(['project', 'position'], ['project'])).toEqual(['project'])
  expect(shownWith([], ['customer'])).toEqual(['customer'])
  expect(shownWith([], ['position', 'projectProcess'])).toEqual(['project', 'projectProcess', 'contract', 'position'])
  // Without the order field, the error of its missing position would not be visible.
  expect(fieldsOfForm(flags(), flags('position')).mandatory.contract).toBe(true)
})
