import type { DataShape, FieldPath, Known, RecordOf } from './fields.ts'
import type { EntityType } from './index.ts'

declare function ask<E extends EntityType, const S extends DataShape<E>>(
  entity: E,
  fields: S & Known<E, S>,
): RecordOf<E, S>
declare function columns<E extends EntityType>(entity: E): <const P extends string>(path: P & FieldPath<E, P>) => void

const customer = ask('customer', { id: null, name: null, mainContact: { displayName: null } })
customer.mainContact?.displayName.toUpperCase()
// @ts-expect-error a customer's contact has no such field
String(customer.mainContact?.displayNme)
// @ts-expect-error a customer has no such field
ask('customer', { nme: null })
columns('customer')('mainContact.displayName')
// @ts-expect-error the second name is wrong
columns('customer')('mainContact.displayNme')
// @ts-expect-error one wrong name among right ones, two levels down
ask('customer', { id: null, mainContact: { id: null, nme: null } })
ask('note', { id: null, businessPartner: { data: { customer: { id: null }, supplier: { name: null } } } })
// @ts-expect-error a wrong name in one member of a union
ask('note', { businessPartner: { data: { customer: { idd: null } } } })
// a list is requested and returned as a list
ask('customer', { contactList: [{ id: null, eMail: null }] }).contactList.map((contact) => contact.eMail)
// in a field of several kinds, every kind must have the rest of the path
columns('note')('businessPartner.data.name')
// @ts-expect-error neither customers nor suppliers have it
columns('note')('businessPartner.data.nonsense')
