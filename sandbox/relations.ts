// Finds the nested records of a row from the field names of the entity model, so that fields need no resolvers of their
// own.
import { definitionOf, type FieldDefinition, holdsList, keyFields, keyOf, listKeys } from './model.ts'
import type { Row, Store } from './store.ts'

type Reader = (row: Row, store: Store) => unknown

const readers = new Map<string, Reader>()

/**
 * Returns a function that reads a field (client name) of a row: its stored value, or else the linked record or records.
 */
export function reader(entity: string, name: string): Reader {
  const known = readers.get(`${entity}.${name}`)
  if (known) return known
  const field = definitionOf(entity).fieldDefinitions[name]
  if (!field) throw new Error(`${entity} has no field "${name}".`)
  const { alias } = field
  const join = field.entity ? joinOf(entity, name, field) : () => null
  const read: Reader = (row, store) => row[alias] ?? join(row, store)
  readers.set(`${entity}.${name}`, read)
  return read
}

function joinOf(entity: string, name: string, field: FieldDefinition): Reader {
  const fields = definitionOf(entity).fieldDefinitions
  const plain = (client: string) => (fields[client]?.entity ? undefined : fields[client]?.alias)
  const list = holdsList(entity, name)
  if (Array.isArray(field.entity)) return () => (list ? [] : null)
  const target = field.entity!

  // businessPartner + businessPartnerId, businessPartnerType → the wrapped customer or supplier. Without a type field,
  // it is always a customer.
  const partnerOf = (key?: string, type?: string): Reader | undefined =>
    key
      ? (row, store) => {
          // Projects store 1 for customers and 0 for suppliers.
          const stored = type ? row[type] : 'KUNDE'
          const sdObjType = stored === 0 ? 'LIEFERANT' : stored === 1 ? 'KUNDE' : stored
          const data = store.get(sdObjType === 'LIEFERANT' ? 'supplier' : 'customer', row[key])
          return data && { __typename: 'Geschaeftspartner', code: row[key], sdObjType, data }
        }
      : undefined
  // businessPartnerA + sdObjMemberIdA, sdObjTypeA → one side of a relation
  const end = /^businessPartner([AB])$/.exec(name)?.[1]
  const partner = end
    ? partnerOf(plain(`sdObjMemberId${end}`), plain(`sdObjType${end}`))
    : partnerOf(plain('businessPartnerId') ?? plain('mainAddressSdObjMemberId'), plain('businessPartnerType'))
  if (target === 'businessPartner' && partner) return partner

  // The addresses of a document or company: a company with one of its contacts
  if (target === 'businessPartnerContactCombined') {
    const first = (...names: string[]) => names.map(plain).find(Boolean)
    // In some entities, the key field of the first address has no number in its name.
    const unnumbered = name.replace(/1$/, '')
    const address =
      name === target
        ? partner
        : partnerOf(
            first(`${name}CompanyId`, `${name}Id`, `${unnumbered}Id`),
            first(`${name}CompanyType`, `${name}Type`, `${unnumbered}Type`),
          )
    const contact =
      name === target ? plain('contactId') : first(`${name}ContactId`, name.replace('Address', 'AddressContact') + 'Id')
    if (address)
      return (row, store) => {
        const geschaeftspartner = address(row, store)
        return geschaeftspartner
          ? {
              __typename: 'Nebenadresse',
              geschaeftspartner,
              ansprechpartner: contact ? store.get('contact', row[contact]) : null,
            }
          : null
      }
  }

  // customer + customerId → the customer with that key
  const key =
    plain(keyFields[`${entity}.${name}`] ?? keyFields[name] ?? `${name}Id`) ??
    plain(`${name}UserId`) ??
    Object.values(fields).find((f) => !f.entity && f.alias === `${field.alias}Code`)?.alias
  if (key && !list) return (row, store) => store.get(target, row[key])

  // customer.projectList → the projects whose customerId or business partner is this customer
  if (list) {
    const theirs = definitionOf(target).fieldDefinitions
    const own = keyOf(entity)
    const back = theirs[listKeys[`${entity}.${name}`] ?? `${entity}Id`]?.alias
    if (back) return (row, store) => store.pointing(target, back, row[own])
    const code = theirs.businessPartnerId?.alias
    const type = theirs.businessPartnerType?.alias
    const kind = { customer: 'KUNDE', supplier: 'LIEFERANT' }[entity]
    if (code && type && kind)
      return (row, store) => store.pointing(target, code, row[own]).filter((other) => other[type] === kind)
    return () => []
  }
  return () => null
}
