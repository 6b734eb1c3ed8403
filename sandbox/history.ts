// The history of a record: its creation, changes and comments.
import { ObjectTypeByEntity } from '../src/model/objectTypes.ts'
import type { Context } from './context.ts'
import { definitionOf, keyOf } from './model.ts'
import type { Row } from './store.ts'

/** The object type of a contact depends on the kind of its company. */
export const objectTypeOf = (entity: string, row: Row) =>
  entity === 'contact'
    ? row.sdObjType === 'LIEFERANT'
      ? 'LIEFERANTENANSPRECHPARTNER'
      : 'KUNDENANSPRECHPARTNER'
    : ObjectTypeByEntity[entity]

const text = (value: unknown) => (value == null ? '' : String(value))
/** Converts codes to readable text as the server does: "In Bearbeitung" for IN_BEARBEITUNG. */
const spoken = (value: unknown) =>
  /^([A-Z]{3,}|[A-Z]+(_[A-Z]+)+)$/.test(text(value))
    ? text(value)
        .toLowerCase()
        .replaceAll('_', ' ')
        .replace(/\b\w/g, (letter) => letter.toUpperCase())
    : text(value)

/** The field of a new record that contains its creator. Some kinds of records have none. */
export function createdBy(entity: string, user: Row): Row {
  const creator = definitionOf(entity).fieldDefinitions.creatorUserId?.alias
  return creator ? { [creator]: user.code } : {}
}

/** Records the plain fields that a save has changed. */
export function noteChanges(entity: string, old: Row, saved: Row, input: Row, { store, user }: Context) {
  const objectType = objectTypeOf(entity, saved)
  const known = new Set(Object.values(definitionOf(entity).fieldDefinitions).map(({ alias }) => alias))
  const changes = Object.keys(input).filter(
    (name) =>
      // Whether a task was read is no change of its content.
      !['updateTime', 'gelesen'].includes(name) &&
      known.has(name) &&
      typeof input[name] !== 'object' &&
      text(old[name]) !== text(saved[name]),
  )
  if (!objectType || !changes.length) return
  store.put(
    'changeEvent',
    {
      id: crypto.randomUUID(),
      creationDate: new Date().toISOString(),
      objectType,
      objectId: String(saved[keyOf(entity)]),
      userCode: user.code,
      changes: changes.map((propertyName) => ({
        __typename: 'ChangeEventChangeInfo',
        // In the history, field names start with a capital letter.
        propertyName: propertyName[0]!.toUpperCase() + propertyName.slice(1),
        oldValue: spoken(old[propertyName]),
        newValue: spoken(saved[propertyName]),
      })),
    },
    { silent: true },
  )
}
