import { expect, it } from 'vitest'
import { getDefaultMailRecipients } from './recipients.ts'

const anna = { id: 5, eMail: 'anna@muster.example' }
const silent = { id: 6, eMail: '' }
const company = { __typename: 'Kunde', id: 7, eMail: 'info@muster.example' }

it.each([
  ['its contact', { contact: anna, businessPartner: { data: company } }, 'LieferantAp_5'],
  ['the kind of the contact', { contact: { ...anna, businessPartnerType: 'KUNDE' } }, 'KundeAp_5'],
  ['the company of a contact without an address', { contact: silent, businessPartner: { data: company } }, 'Kunde_7'],
  [
    'the main contact, where neither has one',
    { businessPartnerType: 'KUNDE', contact: silent, businessPartner: { data: { id: 7, mainContact: anna } } },
    'KundeAp_5',
  ],
  ['the main contact', { businessPartner: { data: { ...company, mainContact: anna } } }, 'LieferantAp_5'],
  ['nobody, where the main contact has none', { businessPartner: { data: { ...company, mainContact: silent } } }, ''],
  ['the company', { businessPartner: { data: company } }, 'Kunde_7'],
  ['nobody it knows', {}, undefined],
])('A mail about a record goes to %s', (_, record, expected) => {
  expect(
    getDefaultMailRecipients(record)
      ?.map(({ id }) => id)
      .join(),
  ).toBe(expected)
})
