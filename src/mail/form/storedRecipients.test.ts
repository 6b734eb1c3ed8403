/*
 * Checks the path of recipients through a mail: reading them from JSON or plain addresses,
 * recognising typed ones, matching them with records, and deriving those of a follow-up mail. The
 * cases work on plain objects; only identify needs data, which a stub supplies. Addresses are
 * deliberately written in mixed case, because the code compares them in lowercase while often
 * keeping the original spelling. The last cases chain followUpOf or a draft into withoutSender,
 * which depends on the leftOut value set before it.
 */
import { expect, it } from 'vitest'
import type { AnyRequest } from '../../data/request.ts'
import { followUpOf, leftOutOfDraft, withoutSender } from './followUps.ts'
import { identify } from './knownRecipients.ts'
import {
  freeAddressRecipient,
  recipientsOf,
  toAddresses,
  toStored,
  typedAddresses,
  withAllRecipients,
  withTyped,
} from './storedRecipients.ts'

const anna = { id: 'KundeAp_5', mailAddress: 'anna@muster.example' }

// The last column is either a count or the expected list, in which a text stands for the id of a
// recipient. Duplicates are judged by address alone, so the second record of Anna is dropped
// although its id differs. The row with "text" is valid JSON but not a list, and therefore falls
// back to the addresses as well.
it.each([
  [
    'the stored recipients without duplicates',
    JSON.stringify([anna, { ...anna, id: 'Kunde_1' }]),
    'x@y.example',
    [anna],
  ],
  ['the plain addresses if the stored recipients are unreadable', '{broken', 'A@b.example', ['Email_a@b.example']],
  ['the plain addresses if the stored recipients are not a list', '"text"', 'a@b.example; ;c@d.example;', 2],
  ['an address only once', '', 'a@b.example;a@b.example', 1],
  ['a name with a comma and a semicolon', '', '"Anna; Einkauf, Süd" <a@b.example>;c@d.example', 2],
  ['no one', '', null, []],
])('a mail goes to %s', (_, stored, addresses, expected) => {
  const found = recipientsOf(stored, addresses)
  if (typeof expected === 'number') expect(found).toHaveLength(expected)
  else
    expect(found).toEqual(expected.map((one) => (typeof one === 'string' ? expect.objectContaining({ id: one }) : one)))
})

it('stores recipients twice and skips those without an address', () => {
  const list = [anna, { id: 'KundeAp_6', mailAddress: ' ' }, { id: 'Email_c@d.example', mailAddress: 'c@d.example' }]
  expect(toAddresses(list)).toBe('anna@muster.example;c@d.example')
  expect(recipientsOf(toStored(list), '')).toHaveLength(2)
  expect(toStored([])).toBe('')
})

/**
 * Anna is both the sender and a recipient, and the user's own address appears in to and cc with
 * different capitals. A reply to all thus collects anna, demo, bernd, anna, which shrinks to anna
 * and bernd.
 */
const source = {
  from: '"Anna, Einkauf" <Anna@muster.example>',
  to: 'Demo@musterwerk.example;bernd@muster.example; anna@muster.example',
  cc: 'cc@muster.example;demo@musterwerk.example',
  subject: 'Angebot',
  priority: 'HIGH',
}
/**
 * The own address is not among the mailboxes. Sending again keeps the old sender only if it is one
 * of them, and otherwise uses the own address.
 */
const sender = { own: 'demo@musterwerk.example', from: 'ich@muster.example', mailboxes: ['service@musterwerk.example'] }

it.each([
  ['reply', source, { to: source.from, subject: 'AW: Angebot' }],
  ['replyAll', source, { to: 'anna@muster.example; bernd@muster.example', cc: 'cc@muster.example' }],
  ['forward', { ...source, subject: ' WG: Angebot' }, { subject: ' WG: Angebot' }],
  ['forward', { ...source, subject: 'wg: Angebot WG: ' }, { subject: 'WG: wg: Angebot WG: ' }],
  ['sendAgain', source, { from: sender.own, to: source.to, subject: 'Angebot', priority: 'HIGH' }],
  ['sendAgain', { ...source, from: 'service@musterwerk.example' }, { from: 'service@musterwerk.example' }],
] as const)('%s sets the recipients and the subject', (mode, mail, expected) => {
  // Compares only the fields named in the row, so leftOut of a reply to all is not checked here.
  expect(followUpOf(mode, mail, sender)).toMatchObject(expected)
})

// The text is cut at commas, semicolons and line breaks. "Berg" is not reported as a name without
// an address, because the next part contains "<". In the rest, incomplete addresses come before
// names, whatever their order in the text.
it.each([
  ['a@x.example, b@x.example', ['a@x.example', 'b@x.example'], []],
  ['A@x.example;b@x.example;a@x.example', ['a@x.example', 'b@x.example'], []],
  ['Berg, Anna <anna@x.example>', ['anna@x.example'], []],
  ['"Berg; Anna" <anna@x.example>\nb@x.example', ['anna@x.example', 'b@x.example'], []],
  ['Anna Berg, b@x; c@x.example', ['c@x.example'], ['b@x', 'Anna Berg']],
  ['Anna Berg', [], ['Anna Berg']],
  ['Info@Bäckerei.example', ['info@bäckerei.example'], []],
  ["„anna@x.example“ oder o'neil@x.example.", ['anna@x.example', "o'neil@x.example"], []],
])('finds the addresses in "%s"', (text, complete, rest) => {
  expect(typedAddresses(text)).toEqual({ complete, rest })
})

it('offers a typed address before longer ones that contain it', () => {
  const [hanna, known] = ['hanna@muster.example', 'Anna@muster.example'].map((mailAddress) => ({
    id: '1',
    mailAddress,
  }))
  const order = (found: { mailAddress: string }[]) =>
    withTyped(found, ['anna@muster.example']).map((item) => item?.mailAddress)
  // No result has the typed address, so a free recipient is put in front. In the next check the
  // known record matches despite its capital letter, and no free one is added.
  expect(order([hanna!])).toEqual(['anna@muster.example', 'hanna@muster.example'])
  expect(order([hanna!, known!])).toEqual(['Anna@muster.example', 'hanna@muster.example'])
})

it('proposes a colleague before the supplier with the same address', () => {
  const supplier = { id: 'Lieferant_48', mailAddress: 'kollegin@muster.example' }
  const contact = { __typename: 'Benutzer' }
  const colleague = { id: 'Benutzer_2', mailAddress: 'Kollegin@muster.example', contact }
  // The colleague is moved directly before the supplier and not repeated at its old place. The
  // empty entries keep their positions and are not merged as duplicates.
  expect(withTyped([anna, null, null, supplier, colleague], [])).toEqual([anna, null, null, colleague, supplier])
})

it('takes a typed address for that of a colleague, even if a contact and a supplier have it, too', async () => {
  const mailAddress = 'kollegin@muster.example'
  // The stub ignores the filter and finds a record for each of the five searches. Only the user
  // has id 2, so the result shows which search won.
  const read = async ({ entity }: AnyRequest) => [{ id: entity === 'user' ? 2 : 48, eMail: mailAddress }]
  expect(await identify([freeAddressRecipient(mailAddress)], read)).toMatchObject([{ id: 'Benutzer_2', mailAddress }])
})

/**
 * Passes undefined through, which means that the recipients stay as they are.
 */
const addresses = (changed: ReturnType<typeof withoutSender>) =>
  changed && [changed.toMailContacts, changed.ccMailContacts].map((stored) => toAddresses(recipientsOf(stored, '')))

it('leaves out the sender of a reply to all, and adds only those that it has left out', () => {
  const mail = {
    from: 'anna@muster.example',
    to: 'demo@musterwerk.example;service@musterwerk.example',
    cc: 'b@x.example',
  }
  const service = 'service@musterwerk.example'
  // The service mailbox is the sender here, so it moves from the recipients to leftOut, whereas
  // the own address is dropped for good.
  const reply = followUpOf('replyAll', { ...mail, subject: 'Angebot' }, { ...sender, from: service })
  expect(reply.to).toBe('anna@muster.example')
  const changed = withoutSender('einkauf@musterwerk.example', reply)
  expect(addresses(changed)).toEqual([`anna@muster.example;${service}`, 'b@x.example'])
  // Changing back relies on the spread order: the changed lists and leftOut have to replace those
  // of the first reply.
  expect(addresses(withoutSender(service, { ...reply, ...changed }))).toEqual(['anna@muster.example', 'b@x.example'])
})

// Only a subject that begins with the reply prefix gets empty leftOut lists. The forwarded draft
// has none, so changing its sender leaves the recipients alone.
it.each([
  ['AW: Angebot', ['anna@muster.example', '']],
  ['WG: AW: Angebot', undefined],
])('another sender changes the recipients of the draft "%s" to %s', (subject, expected) => {
  const draft = { subject, to: 'anna@muster.example', cc: 'service@musterwerk.example', ccMailContacts: '' }
  const opened = { ...draft, ...withAllRecipients(draft), leftOut: leftOutOfDraft(draft) }
  expect(addresses(withoutSender('service@musterwerk.example', opened))).toEqual(expected)
})
