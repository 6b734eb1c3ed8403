import { useApolloClient } from '@apollo/client/react'
import { useCallback } from 'react'
import { type AnyRecord, type AnyRequest, buildListQuery } from './request.ts'

/**
 * Reads records once in an event handler. Use `useDataProvider` for data on the screen. Rejects when the server does
 * not answer; the user has then seen a message.
 */
export function useReadRecords() {
  const client = useApolloClient()
  return useCallback(
    async (request: AnyRequest, querySize = 100): Promise<AnyRecord[]> => {
      const { query, variables, queryName, paged } = buildListQuery(request, querySize)
      const { background } = request
      const { data } = await client.query<AnyRecord>({
        query,
        variables,
        fetchPolicy: 'no-cache',
        context: { background },
      })
      const answer = data?.[queryName]
      // Some queries return a single record.
      return [(paged ? answer?.data : answer) ?? []].flat()
    },
    [client],
  )
}
