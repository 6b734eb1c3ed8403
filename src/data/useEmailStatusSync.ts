import { useApolloClient } from '@apollo/client/react'
import { useEntityChanged } from './events.tsx'
import { buildListQuery } from './request.ts'

/** Keeps the state of e-mails that are being sent: the answer reaches every view of the e-mail through the cache. */
export function useEmailStatusSync({
  disabled,
  shouldSync,
}: {
  disabled?: boolean
  shouldSync: (email: { id: number | null }) => boolean
}) {
  const client = useApolloClient()
  useEntityChanged({
    entity: 'eMail',
    changeType: ['ITEM_UPDATED'],
    disabled,
    onEntityChanged: ({ objCode: id }) => {
      if (!shouldSync({ id })) return
      const request = {
        operationName: 'RefetchEmailStatus',
        entity: 'eMail',
        data: { id: null, kind: null, saveSendMailJob: { id: null, errorMessages: null, jobState: null } },
        filter: [{ id: { $eq: id } }],
      } as const
      const { query, variables } = buildListQuery(request, 1)
      // The link chain has shown a failure; the old state stays.
      client.query({ query, variables, fetchPolicy: 'network-only' }).catch(() => {})
    },
  })
}
