import { invariant } from '../lib/invariant.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { isCustomField } from './customFieldsContext.ts'

/**
 * Translates a path such as "projectStatus.closedStatus" to the server's names. Custom fields have the same name in
 * both.
 */
export function translateFieldPath(path: string, entity: EntityType): string {
  invariant(path && typeof path === 'string', `Path must be a non-empty string, received ${JSON.stringify(path)}`)
  const definition = entityDefinitions[entity]
  invariant(definition, `Definition of entity ${entity} is not found.`)
  const [name = '', ...others] = path.split('.')
  const rest = others.join('.')
  if (isCustomField(name)) return name

  // Names can come from outside: "constructor", for example, exists on every object but is not a field.
  const field = Object.hasOwn(definition.fieldDefinitions, name) ? definition.fieldDefinitions[name] : undefined
  invariant(field, `No definition found for field "${name}" in entity ${entity}.`)
  if (!field.entity) return field.alias
  if (typeof field.entity === 'string') return `${field.alias}.${translateFieldPath(rest, field.entity)}`

  // The server's path contains no segment for the kind of record. The first kind that has the rest of the path
  // translates it.
  for (const member of field.entity)
    try {
      return translateFieldPath(rest, member)
    } catch {
      // Tries the next kind.
    }
  invariant(false, `Could not translate "${rest}" for entities [${field.entity.join(',')}].`)
}

/** Finds the client's name of a server field. Ignores case. */
export function findFieldNameByAlias(alias: string, entity: EntityType): string | undefined {
  invariant(alias && typeof alias === 'string', `Path must be a non-empty string, received ${JSON.stringify(alias)}`)
  const definition = entityDefinitions[entity]
  invariant(definition, `Definition of entity ${entity} is not found.`)
  return Object.keys(definition.fieldDefinitions).find(
    (name) => definition.fieldDefinitions[name]!.alias.toLowerCase() === alias.toLowerCase(),
  )
}
