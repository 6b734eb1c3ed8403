import type { ApolloClient } from '@apollo/client'
import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { useApolloClient } from '@apollo/client/react'
import { useCallback, useRef } from 'react'
import { closeNotice, notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { invariant } from '../lib/invariant.ts'
import { useLatest } from '../lib/useLatest.ts'
import type { DataShape, Known, RecordOf } from '../model/fields.ts'
import { type Entities, type EntityType, entityDefinitions } from '../model/index.ts'
import { buildMutation, renderFields } from '../model/operation.ts'
import { useEntityEventsContext } from './events.tsx'
import { type AnyRecord, type AnyShape, buildFieldSpecs } from './request.ts'
import { type ParsedServerError, ServerErrors } from './serverErrors.ts'

/** Either the saved record or the failure, so that callers cannot overlook a failed save. */
export type SaveResult<Row = AnyRecord> =
  { saved: Row; failed?: undefined } | { saved?: undefined; failed: SaveFailure }

export interface SaveFailure {
  error: Error
  /** The server's errors and the fields they name; empty when the server did not answer. */
  errors: ParsedServerError[]
}

/** Changes to a list of related records. */
export interface RelationInput {
  /** New records with the client's field names, or ids. */
  add?: readonly unknown[] | null
  addModify?: readonly unknown[]
  remove?: readonly unknown[]
  [further: string]: unknown
}

interface Options {
  /** Also sends nested records. By default only their ids are sent. */
  includeNonPrimitveValues?: boolean
  /** False: sends the input unchanged as the variables of the mutation. */
  wrapInput?: boolean
}

type KnownInput<E extends EntityType, I> = {
  [K in keyof I]: string extends K ? I[K] : K extends keyof Entities[E]['fields'] ? I[K] : never
}
/** By the client's name of the related list. Unknown names are sent unchanged. */
export type Relations = Record<string, RelationInput | readonly object[] | number | undefined>

interface CallOptions {
  relations?: Relations
  /** Further arguments of the mutation. */
  arguments?: Record<string, unknown>
  /** For changes that must not be stored twice: returns the record if the server has stored this one. */
  find?: () => Promise<object | undefined>
}

type Save<E extends EntityType, Row> = <const I extends object>(
  input: I & KnownInput<E, I>,
  options?: CallOptions,
) => Promise<SaveResult<Row>>

/**
 * Returns a function that saves records of one kind: `const [save] = useDataMutation({ entity: 'customer',
 * responseData: { id: null } })`.
 */
export function useDataMutation(
  options: Options & { untyped: true; entity: EntityType; responseData: AnyShape },
): [save: (input: object, options?: CallOptions) => Promise<SaveResult>]
export function useDataMutation<E extends EntityType, const S extends DataShape<E>>(
  options: Options & { untyped?: undefined; entity: E; responseData: S & Known<E, S> },
): [save: Save<E, RecordOf<E, S>>]
export function useDataMutation(
  options: Options & { entity: EntityType; responseData: AnyShape },
): [save: (input: object, options?: CallOptions) => Promise<SaveResult>] {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const latest = useLatest(options)
  /** The error messages of the last failed save. They close when the record is saved. */
  const complaints = useRef<number[]>([])

  const save = useCallback(
    async (input: object, call: CallOptions = {}): Promise<SaveResult> => {
      const { entity, responseData: fields } = latest.current
      const earlier = complaints.current.splice(0)
      const context = { onTold: (key: number) => complaints.current.push(key) }
      const result = await change(
        sendMutation(client, latest.current, input, call, context),
        ({ saved }) => saved && { type: 'upsert', entity, data: saved, fields, isNew: !('id' in input) },
      )
      // Keep messages that another failed save is using at the same time.
      if (result.saved) for (const key of earlier) if (!complaints.current.includes(key)) closeNotice(key)
      return result
    },
    [client, change, latest],
  )
  return [save]
}

async function sendMutation(
  client: ApolloClient,
  { entity, responseData, wrapInput = true, ...options }: Options & { entity: EntityType; responseData: AnyShape },
  input: object,
  call: CallOptions,
  context: { onTold: (notice: number) => void },
): Promise<SaveResult> {
  const mutation = entityDefinitions[entity].remote.mutations?.upsert
  invariant(mutation, `Could not find definition for mutation "upsert" for entity "${entity}"`)
  const { mutationName, args } = mutation
  const find = call.find && (() => call.find!().then((stored) => stored && { [mutationName]: stored }))
  try {
    const { data } = await client.mutate<AnyRecord>({
      mutation: buildMutation({
        rootField: { name: mutationName, params: args },
        fields: buildFieldSpecs(responseData, entity),
      }).query,
      context: { ...context, find },
      variables: wrapInput ? translateCall(entity, input, call, options) : { ...input },
    })
    const saved = data?.[mutationName]
    if (saved) return { saved }
    context.onTold(notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' }))
    return { failed: { error: new Error(`${mutationName} answered without a record.`), errors: [] } }
  } catch (error) {
    const errors = CombinedGraphQLErrors.is(error) ? ServerErrors.parseErrors(error.errors, entity) : []
    return { failed: { error: error as Error, errors } }
  }
}

/** Renders a selection for operations that are written by hand. */
export const buildFieldSelection = (entity: EntityType, shape: AnyShape) =>
  renderFields(buildFieldSpecs(shape, entity)).str

/** Converts a record's changes to the server's names. Skips nested records: their id fields are enough. */
export function mapInputToApi(entity: EntityType, input: object, includeNonPrimitive = false): Record<string, unknown> {
  const { fieldDefinitions } = entityDefinitions[entity]
  return Object.fromEntries(
    Object.entries(input).flatMap(([name, value]) => {
      const field = name !== TYPE && Object.hasOwn(fieldDefinitions, name) ? fieldDefinitions[name] : undefined
      const travels = field && (!field.entity || includeNonPrimitive || name === 'customFieldList')
      return travels && value !== undefined ? [[field.alias, withoutTypes(value)]] : []
    }),
  )
}

/** Responses contain the type of every record, but the server does not accept it in an input. */
const TYPE = '__typename'
function withoutTypes(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutTypes)
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, inner]) => (name === TYPE ? [] : [[name, withoutTypes(inner)]])),
  )
}

function translateCall(entity: EntityType, input: object, call: CallOptions, options: Options) {
  const translate = (changes: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(changes).flatMap(([name, value]) => {
        const field = entityDefinitions[entity].fieldDefinitions[name]
        if (!field) return [[name, value]]
        if (!field.entity) return []
        return [[field.alias, translateRelation([field.entity].flat()[0]!, value as RelationInput)]]
      }),
    )
  return {
    input: mapInputToApi(entity, input, options.includeNonPrimitveValues),
    ...(call.relations && { relations: translate(call.relations) }),
    ...(call.arguments && translate(call.arguments)),
  }
}

/** Changes of these entities already use the server's names. */
const untranslated: readonly EntityType[] = ['postIt', 'salesOpportunityRating', 'inboundInvoicePayment']

function translateRelation(entity: EntityType, changes: RelationInput | null | undefined) {
  if (!changes || untranslated.includes(entity)) return changes
  const { add, addModify, ...others } = changes
  const translate = (items: readonly unknown[]) =>
    items.map((item) => (typeof item === 'object' && item ? mapInputToApi(entity, item) : item))
  return {
    ...others,
    ...(add ? { add: translate(add) } : !addModify && { add: null }),
    ...(addModify && { addModify: translate(addModify) }),
  }
}
