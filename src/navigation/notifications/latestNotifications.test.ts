// @vitest-environment node
import { expect, test } from 'vitest'
import { resolveMentionTarget } from './latestNotifications.ts'

const customer = { __typename: 'Kunde', id: 3, name: 'Stahlhandel Wißmann' }
const supplier = { __typename: 'Lieferant', id: 3, name: 'Schrauben Meier' }
const project = { id: 7, name: 'Halle 4' }

test.each([
  [
    'a ticket of a customer',
    { __typename: 'Ticket', number: 12, title: 'Pumpe steht', businessPartner: { data: customer }, project },
    { entity: 'ticket', title: '12 | Pumpe steht', customer, project },
  ],
  [
    'an order to a supplier',
    {
      __typename: 'Bestellung',
      note: 'Eilig',
      businessPartnerContactCombined: { businessPartner: { data: supplier } },
    },
    { entity: 'order', title: 'Eilig', supplier },
  ],
  [
    'an article with its default supplier',
    { __typename: 'Artikel', name: 'Mutter M8', defaultSupplier: supplier },
    { entity: 'article', title: 'Mutter M8', supplier },
  ],
  ['a mail without a subject', { __typename: 'EMail', subject: null }, { entity: 'eMail', title: '' }],
  ['an unknown kind', { __typename: 'CommentEvent' }, undefined],
  ['nothing', null, undefined],
])('resolves a mention in %s', (_, record, target) => expect(resolveMentionTarget(record)).toEqual(target))
