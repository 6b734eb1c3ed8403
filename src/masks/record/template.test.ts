/*
 * Pins how template texts are parsed: a customer counts as its own company, a contact may lack the
 * company's type, and unknown entities, inherited names such as toString and non-numeric ids give
 * null.
 */
import { expect, test } from 'vitest'
import { parseMaskTemplate } from './template.ts'

test.each([
  ['customer:123', { entity: 'customer', id: 123, businessPartnerType: 'customer', businessPartnerId: 123 }],
  ['contact:5:customer:123', { entity: 'contact', id: 5, businessPartnerType: 'customer', businessPartnerId: 123 }],
  ['contact:5:123', { entity: 'contact', id: 5, businessPartnerType: undefined, businessPartnerId: 123 }],
  ['nonsense:5', null],
  ['toString:5', null],
  ['customer:new', null],
  ['customer', null],
])('%s', (text, parsed) => expect(parseMaskTemplate(text)).toEqual(parsed))
