// Creates the server's GraphQL schema from the client's entity model. A query with a field that the model does not
// contain is refused.
import {
  GraphQLBoolean,
  GraphQLEnumType,
  GraphQLError,
  type GraphQLFieldConfig,
  GraphQLFloat,
  GraphQLID,
  GraphQLInputObjectType,
  type GraphQLInputType,
  GraphQLInt,
  GraphQLList,
  type GraphQLNamedType,
  GraphQLNonNull,
  GraphQLObjectType,
  type GraphQLOutputType,
  GraphQLScalarType,
  GraphQLSchema,
  GraphQLString,
  GraphQLUnionType,
  Kind,
  parseType,
  type TypeNode,
} from 'graphql'
import contract from '../src/model/contract.json' with { type: 'json' }
import type { ParamDefinition } from '../src/model/index.ts'
import type { Context, OwnFields } from './context.ts'
import { genericMutation, genericQuery } from './generic.ts'
import { answeredAs, answersOneRecord, definitionOf, holdsList, inputTypeOf, model } from './model.ts'
import { reader } from './relations.ts'
import type { Row } from './store.ts'

// The model does not define the types of plain fields, so all of them have this type, which accepts any JSON value.
const Value = new GraphQLScalarType({
  name: 'Value',
  description: 'Any plain value; the entity model does not fix its type.',
})

// Root fields that return pages of texts, which are not an entity.
const textPages = new Set(['getCities', 'getPostalCodes'])
const TextPage = new GraphQLObjectType({
  name: 'TextPage',
  fields: { total: { type: GraphQLInt }, data: { type: new GraphQLList(GraphQLString) } },
})

const enumerations: Record<string, string[]> = contract.enums

const isTime = (value: unknown) => /^\d{4}-\d\d-\d\d/.test(String(value)) && !Number.isNaN(Date.parse(String(value)))

/** What the server accepts as a plain value. Types without an entry accept anything. */
const scalars: Record<string, (value: unknown) => boolean> = {
  Decimal: (value) => typeof value === 'number',
  Guid: (value) => /^[0-9a-f-]{36}$/i.test(String(value)),
  Date: (value) => /^\d{4}-\d\d-\d\d$/.test(String(value)),
  DateTime: isTime,
  DateTimeEx: isTime,
}
const scalar = (name: string, isValid = scalars[name]) =>
  new GraphQLScalarType({
    name,
    parseValue(value) {
      if (isValid && !isValid(value)) throw new GraphQLError(`${JSON.stringify(value)} is no ${name}.`)
      return value
    },
  })

// Nested lists with arguments, each with the field that must be set in the entries.
const fieldArguments: Record<string, Record<string, string>> = {
  'categoryClass.categoryList': { companyCategories: 'firmenverteiler', contactCategories: 'personenverteiler' },
}

export function buildSchema(own: OwnFields): GraphQLSchema {
  const byTypeName = Object.fromEntries(
    Object.entries(model).map(([key, definition]) => [definition.remote.fragmentName, key]),
  )
  const types = new Map<string, GraphQLNamedType>(
    [GraphQLInt, GraphQLString, GraphQLBoolean, GraphQLID, GraphQLFloat, Value].map((type) => [type.name, type]),
  )
  const once = <T extends GraphQLNamedType>(name: string, make: () => T): T => {
    if (!types.has(name)) types.set(name, make())
    return types.get(name) as T
  }

  const output = (entity: string | string[]): GraphQLOutputType => {
    if (Array.isArray(entity)) {
      const union = Object.values(model).find(
        (d) => d.kind === 'union' && Object.keys(d.fieldDefinitions).join() === entity.join(),
      )
      if (!union) throw new Error(`No union has the members ${entity.join(', ')}.`)
      return unionOf(union.remote.fragmentName, entity)
    }
    const { kind, remote, fieldDefinitions } = definitionOf(entity)
    if (kind === 'union') return unionOf(remote.fragmentName, Object.keys(fieldDefinitions))
    return once(
      remote.fragmentName,
      () =>
        new GraphQLObjectType({
          name: remote.fragmentName,
          fields: () =>
            Object.fromEntries(
              Object.entries(fieldDefinitions)
                .filter(([name]) => name !== '__typename')
                .map(([name, field]): [string, GraphQLFieldConfig<Row, Context>] => {
                  if (!field.entity) return [field.alias, { type: Value }]
                  const type = output(field.entity)
                  const read = reader(entity, name)
                  const flags = fieldArguments[`${entity}.${name}`]
                  return [
                    field.alias,
                    {
                      type: holdsList(entity, name) ? new GraphQLList(type) : type,
                      args: Object.fromEntries(Object.keys(flags ?? {}).map((arg) => [arg, { type: GraphQLBoolean }])),
                      resolve: (row, args, { store }) => {
                        const found = read(row, store)
                        const wanted = Object.entries(flags ?? {}).flatMap(([arg, flag]) => (args[arg] ? flag : []))
                        if (!wanted.length || !Array.isArray(found)) return found
                        return found.filter((entry: Row) => wanted.every((flag) => entry[flag]))
                      },
                    },
                  ]
                }),
            ),
        }),
    )
  }
  const unionOf = (name: string, members: string[]) =>
    once(
      name,
      () => new GraphQLUnionType({ name, types: () => members.map((member) => output(member) as GraphQLObjectType) }),
    )

  const input = (node: TypeNode): GraphQLInputType => {
    if (node.kind === Kind.NON_NULL_TYPE) return new GraphQLNonNull(input(node.type) as never)
    if (node.kind === Kind.LIST_TYPE) return new GraphQLList(input(node.type))
    const name = node.name.value
    return once(name, () => {
      const key = byTypeName[name]
      if (key)
        return new GraphQLInputObjectType({
          name,
          fields: Object.fromEntries(
            Object.values(definitionOf(key).fieldDefinitions)
              .filter((field) => field.alias !== '__typename')
              .map(({ alias }) => {
                const type = inputTypeOf(name, alias)
                return [alias, { type: type ? input(parseType(type)) : Value }]
              }),
          ),
        })
      if (enumerations[name])
        return new GraphQLEnumType({ name, values: Object.fromEntries(enumerations[name].map((value) => [value, {}])) })
      return scalar(name)
    }) as GraphQLInputType
  }
  const args = (list: ParamDefinition[]) =>
    Object.fromEntries(list.map(({ name, type }) => [name, { type: input(parseType(type)) }]))

  const root = (rootKey: 'query' | 'mutation') => {
    const describing = new Map(
      Object.entries(model).flatMap(([key, { kind, remote }]) => {
        const name =
          rootKey === 'query' ? remote.queryName : kind === 'union' ? '' : remote.mutations?.upsert.mutationName
        return name ? [[name, key] as const] : []
      }),
    )
    const fields: Record<string, GraphQLFieldConfig<unknown, Context>> = {}
    for (const [name, { alias, entity: answered }] of Object.entries(definitionOf(rootKey).fieldDefinitions)) {
      if (name === '__typename') continue
      const key = describing.get(alias)
      const entity = answered ?? key ?? answeredAs[alias] // some root fields have no result type in the model, although a definition exists
      const { remote } = definitionOf(key ?? rootKey)
      const params = key ? ((rootKey === 'query' ? remote.params : remote.mutations?.upsert.args) ?? []) : []
      const mine = own[alias]
      const paged = rootKey === 'query' && !!key && remote.withPaginationWrapper
      const record = entity && output(entity)
      fields[alias] = {
        type: !record
          ? textPages.has(alias)
            ? TextPage
            : Value
          : paged
            ? once(
                `${remote.fragmentName}Page`,
                () =>
                  new GraphQLObjectType({
                    name: `${remote.fragmentName}Page`,
                    fields: {
                      total: { type: GraphQLInt },
                      size: { type: GraphQLInt },
                      page: { type: GraphQLInt },
                      data: { type: new GraphQLList(record) },
                    },
                  }),
              )
            : rootKey === 'query' && !answersOneRecord.has(alias)
              ? new GraphQLList(record)
              : record,
        args: args(mine?.args ?? params),
        resolve: (_, given, context) => {
          const answer =
            mine?.resolve ??
            (typeof entity === 'string'
              ? rootKey === 'query'
                ? genericQuery(entity, paged)
                : genericMutation(entity, alias)
              : undefined)
          if (!answer)
            throw new GraphQLError(`The sandbox has no answer for ${alias} yet.`, {
              extensions: { code: 'SANDBOX_NOT_BUILT' },
            })
          return answer(given, context)
        },
      }
    }
    return new GraphQLObjectType({ name: definitionOf(rootKey).remote.fragmentName, fields })
  }

  const change = own.entityChangend!
  const subscription = new GraphQLObjectType({
    name: 'TarnwellSubscription',
    fields: {
      entityChangend: {
        type: output('entityChangedInfo'),
        args: args(change.args!),
        subscribe: (_, given, context) => change.resolve(given, context),
        resolve: (event) => event,
      },
    },
  })
  return new GraphQLSchema({ query: root('query'), mutation: root('mutation'), subscription })
}
