import { useCallback, useState } from 'react'
import type { AnyRecord, AnyRequest } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'

/** Loads the record of a form. It stays unchanged until the request changes or `refetch` is called. */
export function useEntityRecord(id: unknown, request: AnyRequest) {
  const { skip } = request
  const { data, loading, pending, failed, refetch: reload } = useDataProvider(request, 1)
  const [kept, keep] = useState<{ key: string; value: AnyRecord | null }>()
  const key = JSON.stringify(request)
  const isKept = !skip && kept?.key === key

  // The server returns short lists completely.
  const found = data.find((record) => String(record?.id) === String(id))
  const value = isKept ? kept.value : (!skip && !pending && found) || null
  if (!skip && !isKept && !loading && !pending && !failed) keep({ key, value })

  const refetch = useCallback(() => {
    keep(undefined)
    return reload()
  }, [reload])
  return { value, refetch, loading, failed }
}
