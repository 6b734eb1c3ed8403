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
    'at the end of December, the birthdays in January are next',
    '2026-12-29',
    ['1980-01-02', '1990-12-30'],
    ['2026-12-30', '2027-01-02'],
  ],
  ['a birthday on 29 February is on the 28th in other years', '2027-02-25', ['1992-02-29'], ['2027-02-28']],
  ['a birthday on 29 February stays there in leap years', '2028-02-25', ['1992-02-29'], ['2028-02-29']],
  [
    'a birthday is today even if the server uses another time zone',
    '2026-07-10',
    ['1980-07-09T22:00:00Z'],
    ['2026-07-10'],
  ],
  ['people without a date are left out', '2026-07-10', ['1970-01-01T00:00:00Z', ''], []],
])('%s', (_, today, dates, days) => expect(daysAt(today, ...dates)).toEqual(days))

it('calls the contact of a supplier with that supplier', () => {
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
