import type { DocumentNode } from 'graphql'
import { invariant, reportProblem } from '../lib/invariant.ts'
import { recent } from '../lib/recent.ts'
import type { DataShape, FieldPath, Known } from '../model/fields.ts'
import { type EntityType, entityDefinitions, type FieldDefinition } from '../model/index.ts'
import { type BuiltQuery, buildQuery, type FieldRequest } from '../model/operation.ts'
import { isCustomField } from './customFieldsContext.ts'
import type { SortOrderStyle } from './enums.ts'
import { translateFieldPath } from './fieldPaths.ts'

/**
 * A request for records, with the client's names. Unknown fields do not compile, neither in the selection nor in
 * filters and sorts.
 */
export interface DataRequest<E extends EntityType, S, F extends DataFilter = DataFilter, P extends string = string>
  extends RequestOptions {
  entity: E
  data: S & Known<E, S>
  filter?: F & KnownFilter<E, F>
  /** The server sorts by the first entry only. */
  sort?: readonly { field: P & KnownPath<E, P>; direction: SortOrderStyle }[]
  untyped?: undefined
}

/**
 * A request whose names are only known at run time: stored layouts, addresses, custom fields. `buildListQuery` skips
 * unknown names but throws at an unknown condition, because the request would return too many records without it.
 */
export interface AnyRequest extends RequestOptions {
  untyped: true
  entity: EntityType
  data: AnyShape
  filter?: DataFilter
  sort?: readonly { field: string; direction: SortOrderStyle }[]
}

export interface RequestOptions {
  /** Further variables of the root field. They override the generated ones. */
  vars?: Record<string, unknown>
  operationName?: string
  /** Nothing is requested, and the result is empty. */
  skip?: boolean
  /**
   * Keeps the data up to date: reloads when such records change on this page or elsewhere. Otherwise the request is
   * sent only once. An overview lists the entities that it depends on.
   */
  live?: boolean | readonly EntityType[]
  /** For data that rarely changes: requested once per session. */
  once?: boolean
  /** The page needs the data first. On the next visit, the request is sent before the page is drawn. */
  first?: boolean
  /** False: the request is not batched. A text: it is batched with requests of the same text. */
  batch?: boolean | string
  /** For data that is loaded in advance. A failure shows no message. */
  background?: boolean
}

export type AnyShape = { readonly [field: string]: null | AnyShape | readonly [AnyShape] }

/** Merges two selections of fields, including those of linked records. */
export function mergeShapes(shape: AnyShape, more: AnyShape = {}): AnyShape {
  const merged: Record<string, AnyShape[string]> = { ...shape }
  for (const [name, wanted] of Object.entries(more)) {
    const present = merged[name]
    merged[name] = present && wanted ? mergeShapes(shapeOf(present), shapeOf(wanted)) : (wanted ?? present ?? null)
  }
  return merged
}
/** The fields of a linked record or of each record in a list. */
export const shapeOf = (shape: AnyShape | readonly [AnyShape]) => (Array.isArray(shape) ? shape[0] : shape) as AnyShape

/** All items must match. Each item has one key: a dotted path, $and or $or. */
export type DataFilter = readonly DataFilterItem[]
export type DataFilterItem =
  { readonly $and: DataFilter } | { readonly $or: DataFilter } | { readonly [path: string]: FilterCondition }

export interface FilterCondition {
  $eq?: unknown
  $ne?: unknown
  $in?: readonly unknown[]
  $nin?: readonly unknown[]
  $lt?: unknown
  $lte?: unknown
  $gt?: unknown
  $gte?: unknown
}

/** Checks literal paths name by name. A path of type string is accepted. */
export type KnownPath<E extends EntityType, P extends string> = string extends P ? P : FieldPath<E, P>
export type KnownFilter<E extends EntityType, F> = { [I in keyof F]: KnownItem<E, F[I]> }
type KnownItem<E extends EntityType, Item> = {
  [P in keyof Item]: P extends '$and' | '$or'
    ? KnownFilter<E, Item[P]>
    : P extends string
      ? [KnownPath<E, P>] extends [never]
        ? never
        : Item[P]
      : never
}

// biome-ignore lint/suspicious/noExplicitAny: the fields of the record are only known at run time
export type AnyRecord = Record<string, any>

export interface ListQuery {
  query: DocumentNode
  variables: Record<string, unknown>
  /** The root field that contains the response. */
  queryName: string
  /** Whether the response is one page of many, or all records. */
  paged: boolean
  entity: EntityType
  /** The kind of the records if they are requested by id, as forms and previews do. */
  entityById?: EntityType
  gen: BuiltQuery
}

/** Either kind of request. The names of a typed one have been checked by the compiler. */
export type Request = Omit<AnyRequest, 'untyped'> & { untyped?: true }
type Fields = Record<string, FieldDefinition>

/**
 * Renders a request with the server's names. The response uses the client's names as aliases, so it needs no mapping.
 */
export function buildListQuery(request: AnyRequest, querySize?: number): ListQuery
export function buildListQuery<
  E extends EntityType,
  const S extends DataShape<E>,
  const F extends DataFilter,
  const P extends string,
>(request: DataRequest<E, S, F, P>, querySize?: number): ListQuery
export function buildListQuery(request: Request, querySize?: number): ListQuery {
  const { entity, filter = [], sort = [], vars, operationName } = request
  invariant(typeof entity === 'string', '`requestData.entity` must be a string')
  const definition = entityDefinitions[entity]
  invariant(definition, `Could not find definition for entity *${entity}*`)
  const report = request.untyped ? warn : reportProblem
  const { queryName, params, withPaginationWrapper } = definition.remote
  const paged = withPaginationWrapper && queryName !== 'getLookups'

  const selected = buildFieldSpecs(request.data as AnyShape, entity, report)
  const gen = buildQuery({
    operationName: operationName ?? queryName,
    rootField: { name: queryName, params },
    fields: paged
      ? [
          ...['total', 'size', 'page'].map((name) => ({ name })),
          ...selected.map(({ name, alias }) => ({ name: `data.${name}`, alias })),
        ]
      : selected,
  })

  const { categoryCodes, others } = takeCategories(entity, filter)
  const translated = translateFilters(others, entity)
  const order = sort[0] && sortPath(sort[0].field, entity, report)
  return {
    query: gen.query,
    variables: {
      querySize,
      ...(order && { querySortBy: order, querySortOrder: sort[0]!.direction }),
      ...(translated.length && { filter: JSON.stringify(translated) }),
      ...(categoryCodes && { categoryCodes }),
      ...vars,
    },
    queryName,
    paged,
    entity,
    entityById: filter[0] && 'id' in filter[0] ? entity : undefined,
    gen,
  }
}

const built = recent<ListQuery>(100)

/** The query of a request in JSON. Returns the same object for the same text. */
export function listQueryOf(request: string, querySize?: number): ListQuery {
  const key = `${querySize} ${request}`
  return built.get(key) ?? built.set(key, buildListQuery(JSON.parse(request) as AnyRequest, querySize))
}

/** Converts a selection to pairs of server path and client path. Always adds the fields that identify a record. */
export function buildFieldSpecs(shape: AnyShape, entity: EntityType, report: Report = reportProblem): FieldRequest[] {
  const found: FieldRequest[] = []
  const walk = (shape: AnyShape, entity: EntityType, name: string, alias: string) => {
    const { kind, fieldDefinitions, identity } = entityDefinitions[entity]
    if (kind === 'union') return walkMembers(shape, Object.keys(fieldDefinitions), name, alias)
    const identified = { ...shape, ...Object.fromEntries(identity.map((key) => [key, null])) }
    for (const [key, wanted] of Object.entries(identified)) {
      const field = fieldOf(fieldDefinitions, key)
      const nested = wanted && shapeOf(wanted)
      if (!field || !field.entity !== !nested) report(`querying undefined field ${key} on ${entity}`)
      else if (!nested) found.push({ name: name + field.alias, alias: alias + key })
      else if (typeof field.entity === 'string') walk(nested, field.entity, `${name}${field.alias}.`, `${alias}${key}.`)
      else walkMembers(nested, field.entity!, `${name}${field.alias}.`, `${alias}${key}.`)
    }
  }
  /** Where several kinds of record are possible, selects the requested fields of each kind. */
  const walkMembers = (shape: AnyShape, members: readonly string[], name: string, alias: string) => {
    for (const [member, wanted] of Object.entries(shape)) {
      if (!members.includes(member)) report(`querying undefined member ${member} of ${members.join(', ')}`)
      else {
        const { fragmentName } = entityDefinitions[member as EntityType].remote
        walk(wanted as AnyShape, member as EntityType, `${name}fragment:${fragmentName}.`, alias)
      }
    }
  }
  walk(shape, entity, '', '')
  return found
}

/** Translates the paths of a filter to the server's names. Throws at an unknown path. */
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

const categoryPath = 'categoryAssignmentList.categoryId'
const withCategories: EntityType[] = ['customer', 'supplier', 'project']

/** Customers, suppliers and projects are filtered by category through a separate variable. */
function takeCategories(
  entity: EntityType,
  filter: DataFilter,
): { categoryCodes?: readonly unknown[]; others: DataFilter } {
  const isCategory = (item: DataFilterItem) => Object.keys(item)[0] === categoryPath
  const found = withCategories.includes(entity) ? filter.find(isCategory) : undefined
  if (!found) return { others: filter }
  const { $in, $eq } = (found as Record<string, FilterCondition>)[categoryPath]!
  return {
    categoryCodes: $in ?? ($eq === undefined ? undefined : [$eq]),
    others: filter.filter((item) => !isCategory(item)),
  }
}

/** Unlike in a filter, the server's path of a sort includes the names of fields that hold several kinds of record. */
function sortPath(path: string, entity: EntityType, report: Report): string | undefined {
  if (isCustomField(path)) return path
  const found: string[] = []
  let holder = { entity, fields: entityDefinitions[entity].fieldDefinitions as Fields }
  for (const name of path.split('.')) {
    const field = fieldOf(holder.fields, name)
    if (!field) {
      report(`There is missing definition of '${name}' in '${holder.entity}' entity.`)
      return undefined
    }
    if (field.alias !== 'data') found.push(field.alias)
    const [next] = [field.entity ?? []].flat()
    holder = next ? { entity: next, fields: entityDefinitions[next].fieldDefinitions } : { ...holder, fields: {} }
  }
  return found.join('.')
}

/** Names can come from outside: "constructor", for example, exists on every object but is not a field. */
const fieldOf = (fields: Fields, name: string) => (Object.hasOwn(fields, name) ? fields[name] : undefined)

type Report = (message: string) => void
const warn: Report = (message) => console.warn(message)
