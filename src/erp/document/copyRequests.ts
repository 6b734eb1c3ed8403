import type { ApolloClient } from '@apollo/client'
import type { AnyRecord } from '../../data/request.ts'
import { buildMutation, buildQuery, type QueryRequest } from '../../model/operation.ts'

/** How it is called, the server's field, and what that takes: our variables bear the same names. */
export type CopyOperation = readonly [operationName: string, field: string, args: string]
type Fields = QueryRequest['fields']

function requestOf([operationName, name, args]: CopyOperation, fields: Fields): QueryRequest {
  const params = args.split(', ').map((arg) => {
    const [name = '', type = ''] = arg.split(' ')
    return { name, type }
  })
  return { operationName, rootField: { name, params }, fields }
}

/** The answers hold up to a thousand rows that nobody else reads: the client's cache would only cost time. */
const uncached = { fetchPolicy: 'no-cache', context: { batch: false } } as const

/** Does something with a copy on the server, which answers the whole copy anew. */
export async function changeCopy(client: ApolloClient, operation: CopyOperation, fields: Fields, variables: object) {
  const { query: mutation } = buildMutation(requestOf(operation, fields))
  const { data } = await client.mutate<AnyRecord>({ ...uncached, mutation, variables })
  const [, field] = operation
  const result = data?.[field]
  if (!result?.data) throw new Error(`${field} answered without a document.`)
  return result as { id: string; data: AnyRecord }
}

export async function readCopy(client: ApolloClient, operation: CopyOperation, fields: Fields, id: string) {
  const { query } = buildQuery(requestOf(operation, fields))
  const { data } = await client.query<AnyRecord>({ ...uncached, query, variables: { id } })
  const [, field] = operation
  return data?.[field] as AnyRecord | null | undefined
}

/** A form holds an empty text where there is no date; the server wants to hear nothing. */
export const withoutEmptyDates = (values: AnyRecord, dates: readonly string[]): AnyRecord => ({
  ...values,
  ...Object.fromEntries(dates.filter((name) => values[name] === '').map((name) => [name, null])),
})
