// A list of everything that is filed under a customer, supplier or project.
import { ObjectTypeByEntity } from '../../src/model/objectTypes.ts'
import { own } from '../context.ts'
import { definitionOf, keyOf } from '../model.ts'
import { listOf } from '../query.ts'
import type { Row, Store } from '../store.ts'

const kinds = definitionOf('chronoFileItem').fieldDefinitions.fileItem!.entity as string[]

function entriesOf(entity: string, store: Store): Row[] {
  const fields = definitionOf(entity).fieldDefinitions
  const reading = (...names: string[]) => {
    const alias = names.map((name) => fields[name]).find((field) => field && !field.entity)?.alias
    return (row: Row) => (alias ? row[alias] : undefined)
  }
  const dateTime = reading('date', 'startDate', 'creationDate', 'insertTime')
  const partner = reading('businessPartnerId')
  // Incoming invoices do not store the type, because only suppliers send them.
  const partnerType = fields.businessPartnerType ? reading('businessPartnerType') : () => 'LIEFERANT'
  const customer = reading('customerId')
  const supplier = reading('supplierId')
  const project = reading('projectId')
  const contact = reading('contactId', 'customerContactId')
  const key = keyOf(entity)
  return store.all(entity).map((row) => {
    const company = partner(row) ?? (customer(row) || supplier(row))
    const isSupplier = partner(row) ? partnerType(row) === 'LIEFERANT' : !customer(row)
    return {
      __typename: 'ChronoFileItem',
      primaryKey: String(row[key]),
      objectType: ObjectTypeByEntity[entity],
      dateTime: dateTime(row) ?? row.insertTime,
      sdObjMemberCode: company ?? null,
      sdObjType: isSupplier ? 'LIEFERANT' : 'KUNDE',
      projectCode: project(row) ?? null,
      contactCode: contact(row) ?? null,
      fileItem: row,
    }
  })
}

export default {
  getFilesChronologically: own((args, { store }) => {
    const make = () => ({ rows: kinds.flatMap((entity) => entriesOf(entity, store)), readsOthers: true })
    return listOf('chronoFileItem', store.view('chronoFileItem', 'chronology', make), args, store)
  }),
}
