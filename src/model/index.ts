import { activities } from './entities/activities.ts'
import { appointments } from './entities/appointments.ts'
import { articles } from './entities/articles.ts'
import { categories } from './entities/categories.ts'
import { contacts } from './entities/contacts.ts'
import { customers } from './entities/customers.ts'
import { eMails } from './entities/eMails.ts'
import { erpDocuments } from './entities/erpDocuments.ts'
import { files } from './entities/files.ts'
import { history } from './entities/history.ts'
import { ledgers } from './entities/ledgers.ts'
import { letters } from './entities/letters.ts'
import { lookUps } from './entities/lookUps.ts'
import { operations } from './entities/operations.ts'
import { projects } from './entities/projects.ts'
import { reports } from './entities/reports.ts'
import { sales } from './entities/sales.ts'
import { settings } from './entities/settings.ts'
import { statistics } from './entities/statistics.ts'
import { suppliers } from './entities/suppliers.ts'
import { time } from './entities/time.ts'
import { travel } from './entities/travel.ts'
import { users } from './entities/users.ts'
import type { EntityNotation, Params } from './notation.ts'

/** All records of the server, under the client's names. */
export const entities = {
  ...activities,
  ...appointments,
  ...articles,
  ...categories,
  ...contacts,
  ...customers,
  ...eMails,
  ...erpDocuments,
  ...files,
  ...history,
  ...ledgers,
  ...letters,
  ...lookUps,
  ...operations,
  ...projects,
  ...reports,
  ...sales,
  ...settings,
  ...statistics,
  ...suppliers,
  ...time,
  ...travel,
  ...users,
}
entities satisfies Record<string, EntityNotation>

export type Entities = typeof entities
export type EntityType = keyof Entities

export interface ParamDefinition {
  name: string
  type: string
  /** The name of the variable if it differs from the argument. */
  alias?: string
}
export interface FieldDefinition {
  alias: string
  entity?: EntityType | readonly EntityType[]
}
export interface EntityDefinition {
  kind?: 'union'
  remote: {
    queryName: string
    fragmentName: string
    withPaginationWrapper: boolean
    mutations?: { upsert: { mutationName: string; args: ParamDefinition[] } }
    params?: ParamDefinition[]
  }
  fieldDefinitions: Record<string, FieldDefinition>
  /** The fields that identify a record; empty for records without an identity. */
  identity: readonly string[]
}

const paramList = (params: Params) => Object.entries(params).map(([name, type]) => ({ name, type }))

function define(notation: EntityNotation): EntityDefinition {
  const { type, kind, query, paged, params, upsert, upsertParams, identity, fields } = notation
  let fieldDefinitions: EntityDefinition['fieldDefinitions'] | undefined
  return {
    ...(kind && { kind }),
    remote: {
      queryName: query ?? '',
      fragmentName: type,
      withPaginationWrapper: paged ?? false,
      ...(upsert && { mutations: { upsert: { mutationName: upsert, args: paramList(upsertParams ?? {}) } } }),
      ...(params && { params: paramList(params) }),
    },
    // Created on first access: the first page needs only a few of thousands of fields.
    get fieldDefinitions() {
      fieldDefinitions ??= defineFields(notation)
      return fieldDefinitions
    },
    identity: identity ?? ('id' in fields ? ['id'] : []),
  }
}

function defineFields({ kind, fields }: EntityNotation) {
  const definitions: EntityDefinition['fieldDefinitions'] = {}
  for (const [name, field] of Object.entries(fields))
    definitions[name] =
      typeof field === 'string' ? { alias: field } : { alias: field[0], entity: field[1] as FieldDefinition['entity'] }
  if (!kind) definitions.__typename = { alias: '__typename' }
  return definitions
}

export const defineAll = <K extends string>(notations: Record<K, EntityNotation>) =>
  Object.fromEntries(
    Object.entries<EntityNotation>(notations).map(([name, notation]) => [name, define(notation)]),
  ) as Record<K, EntityDefinition>

export const entityDefinitions = defineAll<EntityType>(entities)
