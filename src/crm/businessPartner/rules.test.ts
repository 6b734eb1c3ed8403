// @vitest-environment node
import { expect, test } from 'vitest'
import type { FormValues } from '../../masks/record/values.ts'
import { assignmentsOf } from '../categories.ts'
import { withText } from './erpTexts.ts'
import { partnerGreeting, shortName } from './names.ts'
import { listsOfPartner } from './relations.ts'

const after = (values: FormValues, stored: FormValues = {}) => ({ values, byUser: true, stored })

test.each([
  ['a company with its city', { firm1: 'F', city: 'C' }, 'F, C'],
  ['a company without a city', { firm1: 'F' }, 'F'],
  ['only a city', { city: 'C' }, ''],
  ['nothing', {}, undefined],
  ['a person', { isPrivateCustomer: true, firm2: 'A', firm1: 'B', city: 'C' }, 'A B, C'],
  ['a person without a first name', { isPrivateCustomer: true, firm1: 'B' }, 'B'],
  ['a private customer with only a city', { isPrivateCustomer: true, city: 'C' }, undefined],
])('composes the short name of %s', (_, values, name) => {
  expect(shortName(null, null, after(values))).toEqual({ name })
  const stored = { ...values, name: 'Own' }
  expect(shortName(null, null, after(values, stored)), 'the user has undone a change').toEqual({ name: 'Own' })
})

test.each([
  [
    { isPrivateCustomer: true, salutation: { standardletterSalutation: ' L ' }, titleExtension: 'T', firm1: 'B' },
    'L T B',
  ],
  [{ isPrivateCustomer: true, firm1: 'B' }, 'B'],
  [{ firm1: 'B' }, undefined],
])('composes the letter salutation of %j', (values, text) => {
  expect(partnerGreeting(null, null, after(values))).toEqual({ letterSalutation: text })
})

test('restores the stored letter salutation when its salutation is chosen again', () => {
  const stored = { isPrivateCustomer: true, salutation: { id: 1 }, firm1: 'B', letterSalutation: 'Own' }
  const values = { ...stored, salutation: { id: 1, nameOrFirstName: true }, letterSalutation: 'Composed' }
  expect(partnerGreeting(null, null, after(values, stored))).toEqual({ letterSalutation: 'Own' })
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
