import { invariant } from '../lib/invariant.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { isCustomField } from './customFieldsContext.ts'
import type { DataFilter, DataFilterItem, FilterCondition } from './request.ts'

/** The server's path for a client path such as "projectStatus.closedStatus"; custom fields have one name for both. */
export function translateFieldPath(path: string, entity: EntityType): string {
  invariant(path && typeof path === 'string', `Path must be a non-empty string, received ${JSON.stringify(path)}`)
  const definition = entityDefinitions[entity]
  invariant(definition, `Definition of entity ${entity} is not found.`)
  const [name = '', ...others] = path.split('.')
  const rest = others.join('.')
  if (isCustomField(name)) return name

  // Names come from outside too: one such as "constructor" is no field.
  const field = Object.hasOwn(definition.fieldDefinitions, name) ? definition.fieldDefinitions[name] : undefined
  invariant(field, `No definition found for field "${name}" in entity ${entity}.`)
  if (!field.entity) return field.alias
  if (typeof field.entity === 'string') return `${field.alias}.${translateFieldPath(rest, field.entity)}`

  // A field that several kinds of record share takes no segment of its own: the first kind that knows the rest tells it.
  for (const member of field.entity)
    try {
      return translateFieldPath(rest, member)
    } catch {
      // the next kind may know it
    }
  invariant(false, `Could not translate "${rest}" for entities [${field.entity.join(',')}].`)
}

/** The same filter with the server's paths, whatever the server is asked for. Throws at a path that it does not know. */
export function translateFilters<F extends DataFilter | undefined>(filters: F, entity: EntityType): F {
  return filters?.flatMap((item) => translateItem(item, entity)) as unknown as F
}

function translateItem(item: DataFilterItem | undefined, entity: EntityType): DataFilterItem[] {
  const [entry, ...more] = Object.entries(item ?? {}) as [string, FilterCondition | DataFilter][]
  if (!entry) return []
  if (more.length > 0) throw new Error('Translating filters with multiple keys is currently no supported.')
  const [path, condition] = entry
  if (path !== '$and' && path !== '$or') return [{ [translateFieldPath(path, entity)]: condition as FilterCondition }]
  invariant(
    Array.isArray(condition),
    `When using logical filters the value must be an array. Received: ${JSON.stringify(item)}.`,
  )
  const members = translateFilters(condition as DataFilter, entity)
  return members.length > 0 ? [{ [path]: members } as unknown as DataFilterItem] : []
}

/** The client's name of a server field, whatever its case. */
export function findFieldNameByAlias(alias: string, entity: EntityType): string | undefined {
  invariant(alias && typeof alias === 'string', `Path must be a non-empty string, received ${JSON.stringify(alias)}`)
  const definition = entityDefinitions[entity]
  invariant(definition, `Definition of entity ${entity} is not found.`)
  return Object.keys(definition.fieldDefinitions).find(
    (name) => definition.fieldDefinitions[name]!.alias.toLowerCase() === alias.toLowerCase(),
  )
}
