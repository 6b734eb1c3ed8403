import { expect, test } from 'vitest'
import { effectsOfChange } from '../../masks/record/fieldEffects.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { assignmentsOf } from '../categories.ts'
import { customerForm } from './businessPartnerForm.ts'
import { withText } from './erpTexts.ts'
import { partnerGreeting, shortName } from './names.ts'
import { listsOfPartner } from './relations.ts'

test.each([
  ['a company with its city', { firm1: 'F', city: 'C' }, 'F, C'],
  ['a company with a blank at its end', { firm1: 'F ', city: 'C' }, 'F, C'],
  ['a company without a city', { firm1: 'F' }, 'F'],
  ['only a city', { city: 'C' }, ''],
  ['nothing', {}, undefined],
  ['a person', { isPrivateCustomer: true, firm2: 'A', firm1: 'B', city: 'C' }, 'A B, C'],
  ['a person without a first name', { isPrivateCustomer: true, firm1: 'B' }, 'B'],
  ['a private customer with only a city', { isPrivateCustomer: true, city: 'C' }, undefined],
])('composes the short name of %s', (_, values, name) => expect(shortName(values)).toBe(name))

const person = { isPrivateCustomer: true, salutation: { standardletterSalutation: ' L ' }, firm1: 'B' }
test.each([
  [{ ...person, titleExtension: 'T' }, 'L T B'],
  [{ isPrivateCustomer: true, firm1: 'B' }, 'B'],
  [{ firm1: 'B' }, undefined],
])('composes the letter salutation of %j', (values, text) => expect(partnerGreeting(values)).toBe(text))

test.each([
  ['updates a composed short name', { firm1: 'F', city: 'C', name: 'F, C' }, { city: 'D' }, { name: 'F, D' }],
  [
    'keeps a short name that the user has written',
    { firm1: 'F', city: 'C', name: 'F (Stammkunde)' },
    { city: 'D' },
    {},
  ],
  [
    'removes the salutation of a company',
    { ...person, name: 'B', letterSalutation: 'L B' },
    { isPrivateCustomer: false },
    { letterSalutation: '' },
  ],
  [
    'updates a composed salutation',
    { ...person, letterSalutation: 'L B' },
    { titleExtension: 'T' },
    { letterSalutation: 'L T B' },
  ],
  [
    'keeps a salutation that the user has written',
    { ...person, letterSalutation: 'Liebe B' },
    { titleExtension: 'T' },
    {},
  ],
])('%s', (_, before: FormValues, change: FormValues, expected) => {
  const [name = ''] = Object.keys(change)
  const values = { ...before, ...change }
  const caused = effectsOfChange(effectsOf(customerForm), name, { values, before })
  expect(Object.fromEntries(caused)).toEqual(expected)
})

const category = (id: number) => ({ id: 90 + id, categoryId: id, categoryName: 'N', categoryKindName: 'K' })
const chosen = (id: number) => ({ id, name: 'N', categoryClass: { name: 'K' } })

test('only sends changed entries of lists, so that a colleague’s IBAN is kept', () => {
  const stored = {
    bankDetailsList: [
      { id: 1, iban: 'A' },
      { id: 2, iban: 'B' },
      { id: 3, iban: 'D' },
    ],
    categoryAssignmentList: [category(5), category(6)],
    defaultErpTexts: [
      { text: 'x', textType: 'T' },
      { text: 'y', textType: 'U' },
    ],
  }
  const changesOf = (values: FormValues) =>
    listsOfPartner({ mask: {} as never, values: { ...stored, ...values }, stored })
  expect(changesOf({ street: 'new' })).toEqual({})
  expect(
    changesOf({
      bankDetailsList: [
        { id: 1, iban: 'A' },
        { id: 3, iban: 'E' },
        { iban: 'C', mandateDate: '', isMainBank: 1 },
      ],
      categoryAssignmentList: assignmentsOf([6, 7].map(chosen), stored.categoryAssignmentList),
      defaultErpTexts: withText(stored.defaultErpTexts, 'U', 'z'),
    }),
  ).toMatchObject({
    bankAccounts: {
      addModify: [
        { code: 3, iBAN: 'E' },
        { iBAN: 'C', mandateDate: null, mainBank: true },
      ],
      remove: [2],
    },
    categoryMarks: { add: [{ categoryCode: 7 }], remove: [5] },
    defaultErpTexts: { addModify: [{ text: 'z', textType: 'U' }] },
  })
})
