/*
 * Pins down which address `getDefaultMailRecipients` picks when a record has a contact, a company,
 * a main contact or several of them.
 */
import { expect, it } from 'vitest'
import { getDefaultMailRecipients } from './recipients.ts'

/**
 * Has no `businessPartnerType`, so unless the record names one the id starts with "LieferantAp",
 * the result for everything but KUNDE.
 */
const anna = { id: 5, eMail: 'anna@muster.example' }
/**
 * An empty address counts the same as none.
 */
const silent = { id: 6, eMail: '' }
/**
 * `__typename` sets the prefix of the company's own id, but not that of its contacts.
 */
const company = { __typename: 'Kunde', id: 7, eMail: 'info@muster.example' }

it.each([
  ['its contact', { contact: anna, businessPartner: { data: company } }, 'LieferantAp_5'],
  ['the contact, by the kind of its company', { contact: { ...anna, businessPartnerType: 'KUNDE' } }, 'KundeAp_5'],
  ['the company if the contact has no address', { contact: silent, businessPartner: { data: company } }, 'Kunde_7'],
  [
    'the main contact if neither has an address',
    { businessPartnerType: 'KUNDE', contact: silent, businessPartner: { data: { id: 7, mainContact: anna } } },
    'KundeAp_5',
  ],
  ['the main contact', { businessPartner: { data: { ...company, mainContact: anna } } }, 'LieferantAp_5'],
  ['no one if the main contact has no address', { businessPartner: { data: { ...company, mainContact: silent } } }, ''],
  ['the company', { businessPartner: { data: company } }, 'Kunde_7'],
  ['undefined without a company or contact', {}, undefined],
])('the recipient of a mail about a record is %s', (_, record, expected) => {
  // An empty list joins to an empty text, while undefined skips the whole chain, so the two
  // outcomes stay distinguishable.
  expect(
    getDefaultMailRecipients(record)
      ?.map(({ id }) => id)
      .join(),
  ).toBe(expected)
})
