import { type EntityType, entityDefinitions } from '../model/index.ts'
import { objectTypesOf } from './entityChanges.ts'
import { type AnyRecord, type AnyShape, shapeOf } from './request.ts'

/** The kinds of linked records in a selection whose changes the server announces, such as the company of an offer. */
export function linkedKinds(shape: AnyShape, entity: EntityType): EntityType[] {
  const found = new Set<EntityType>()
  const enter = (shape: AnyShape, entity: EntityType) => {
    const { kind, fieldDefinitions } = entityDefinitions[entity]
    if (kind !== 'union') found.add(entity)
    for (const [name, wanted] of Object.entries(shape)) {
      const nested = wanted && shapeOf(wanted)
      const target = fieldDefinitions[name]?.entity
      if (!nested || !target) continue
      if (typeof target === 'string') enter(nested, target)
      else for (const [member, fields] of Object.entries(nested)) enter(fields as AnyShape, member as EntityType)
    }
  }
  enter(shape, entity)
  found.delete(entity)
  return [...found].filter((kind) => objectTypesOf(kind).length).sort()
}

/** A set of records of any kind. */
export type RecordKeys = ReadonlySet<string>

/** Whether a value contains one of the records at any depth. */
export function showsAny(value: unknown, records: RecordKeys): boolean {
  if (!value || typeof value !== 'object') return false
  const { __typename, id } = value as AnyRecord
  return records.has(keyOf(__typename, id)) || Object.values(value).some((inner) => showsAny(inner, records))
}

const keyOf = (type: string | undefined, id: unknown) => `${type ?? ''} ${id}`
/** The keys of a record, with and without its kind: the headings of groups contain only the id. */
export const recordKeys = (entity: EntityType, id: unknown) => [
  keyOf(entityDefinitions[entity].remote.fragmentName, id),
  keyOf(undefined, id),
]
