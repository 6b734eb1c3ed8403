import { expect, it } from 'vitest'
import { byDay } from './birthdays.ts'

const born = (birthdayDate: string, more: object = {}) => ({
  __typename: 'Kunde',
  id: 1,
  name: birthdayDate,
  birthdayDate,
  ...more,
})
const daysAt = (today: string, ...dates: string[]) =>
  byDay(
    dates.map((date) => born(date)),
    today,
  ).map(({ day }) => day)

it.each([
  [
    'in the last days of December those of January come next',
    '2026-12-29',
    ['1980-01-02', '1990-12-30'],
    ['2026-12-30', '2027-01-02'],
  ],
  ['one of 29 February is on the 28th in other years', '2027-02-25', ['1992-02-29'], ['2027-02-28']],
  ['and on its day in a leap year', '2028-02-25', ['1992-02-29'], ['2028-02-29']],
  ['today is today, though the server counts in other hours', '2026-07-10', ['1980-07-09T22:00:00Z'], ['2026-07-10']],
  ['nobody without a date', '2026-07-10', ['1970-01-01T00:00:00Z', ''], []],
])('%s', (_, today, dates, days) => expect(daysAt(today, ...dates)).toEqual(days))

it('calls a contact of a supplier as one of that supplier', () => {
  const supplier = { id: 5, data: { __typename: 'Lieferant', name: 'Teile AG' } }
  const contact = born('1980-07-10', {
    __typename: 'Ansprechpartner',
    displayName: 'Jo Abt',
    businessPartner: supplier,
  })
  const people = byDay([contact, { ...contact, __typename: 'Benutzer', businessPartner: null }], '2026-07-10')[0]!
    .people
  expect(people[0]).toMatchObject({
    name: 'Jo Abt | Teile AG',
    callee: { partner: { entity: 'supplier', id: 5, name: 'Teile AG' }, contact: { id: 1 } },
  })
  expect(people[1]).toMatchObject({ name: 'Jo Abt', callee: { user: { id: 1 } } })
})
