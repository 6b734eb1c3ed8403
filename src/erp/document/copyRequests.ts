import type { ApolloClient } from '@apollo/client'
import type { AnyRecord } from '../../data/request.ts'
import { buildMutation, buildQuery } from '../../model/operation.ts'

type Operation = Parameters<typeof buildMutation>[0]

/** The answers hold up to a thousand rows that nobody else reads: the client's cache would only cost time. */
const uncached = { fetchPolicy: 'no-cache', context: { batch: false } } as const

/** Does something with a copy on the server, which answers the whole copy anew. */
export async function changeCopy(client: ApolloClient, operation: Operation, variables: object) {
  const { name } = operation.rootField
  const { data } = await client.mutate<AnyRecord>({ ...uncached, mutation: buildMutation(operation).query, variables })
  const result = data?.[name]
  if (!result?.data) throw new Error(`${name} answered without a document.`)
  return result as { id: string; data: AnyRecord }
}

export async function readCopy(client: ApolloClient, operation: Operation, id: string) {
  const { data } = await client.query<AnyRecord>({ ...uncached, query: buildQuery(operation).query, variables: { id } })
  return data?.[operation.rootField.name] as AnyRecord | null | undefined
}

/** A form holds an empty text where there is no date; the server wants to hear nothing. */
export const withoutEmptyDates = (values: AnyRecord, dates: readonly string[]): AnyRecord => ({
  ...values,
  ...Object.fromEntries(dates.filter((name) => values[name] === '').map((name) => [name, null])),
})
