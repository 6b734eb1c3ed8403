import type { ApolloClient } from '@apollo/client'
import type { AnyRecord } from '../../data/request.ts'
import { buildMutation, buildQuery, type QueryRequest } from '../../model/operation.ts'

/** Operation name, field and arguments of a server operation. Our variables have the same names as the arguments. */
export type DraftOperation = readonly [operationName: string, field: string, args: string]
type Fields = QueryRequest['fields']

function requestOf([operationName, name, args]: DraftOperation, fields: Fields): QueryRequest {
  const params = args.split(', ').map((arg) => {
    const [name = '', type = ''] = arg.split(' ')
    return { name, type }
  })
  return { operationName, rootField: { name, params }, fields }
}

/** No notice appears after an error, because the draft repeats the request or shows the refusal itself. */
export const quietly = { batch: false, background: true }
/** Answers hold up to a thousand rows that no other component reads, so caching them only costs time. */
const uncached = { fetchPolicy: 'no-cache', context: quietly } as const

/** Changes a draft. The server answers with the whole draft. */
export async function changeDraft(
  client: ApolloClient,
  operation: DraftOperation,
  fields: Fields,
  variables: object,
  context: object = quietly,
) {
  const { query: mutation } = buildMutation(requestOf(operation, fields))
  const { data } = await client.mutate<AnyRecord>({ ...uncached, mutation, variables, context })
  const [, field] = operation
  const result = data?.[field]
  if (!result?.data) throw new Error(`${field} answered without a document.`)
  return result as { id: string; data: AnyRecord }
}

export async function readDraft(client: ApolloClient, operation: DraftOperation, fields: Fields, id: string) {
  const { query } = buildQuery(requestOf(operation, fields))
  const { data } = await client.query<AnyRecord>({ ...uncached, query, variables: { id } })
  const [, field] = operation
  return data?.[field] as AnyRecord | null | undefined
}

/** Forms store an empty date as '', but the server only accepts null. */
export const withoutEmptyDates = (values: AnyRecord, dates: readonly string[]): AnyRecord => ({
  ...values,
  ...Object.fromEntries(dates.filter((name) => values[name] === '').map((name) => [name, null])),
})
