import { useDeferredValue, useMemo } from 'react'
import type { AnyRequest, AnyShape } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import type { EntityType } from '../../model/index.ts'
import { useIsBeingCovered } from '../../ui/screens/shellState.ts'
import type { FormValues } from '../record/values.ts'

type Ids = readonly (number | string)[]

/** The most records that are loaded, and that anybody may change at once. */
const MOST = 100

/**
 * The selected records, always as they are stored now. While others are on their way the last ones stay, and `isOld`
 * says so; `isMissing` that the server does not have them, or no longer.
 */
export function useRecordsByIds(entity: EntityType, ids: Ids, fields: AnyShape, vars?: AnyRequest['vars']) {
  const wanted = ids.slice(0, MOST)
  const key = wanted.join()
  const request = requestOf(entity, wanted, fields, vars)
  const { data, pending, failed, refetch } = useDataProvider({ ...request, live: true }, !ids.length, MOST)
  const current = useMemo(() => {
    // Rows of the request before can stand in for a moment, and short lists come as a whole.
    const asked = new Set(key.split(','))
    const records = data.filter((record): record is FormValues => asked.has(String(record?.id)))
    return records.length === asked.size ? { key, records } : undefined
  }, [data, key])
  // The form that a double click opens comes first.
  const shown = useDeferredValue(useLastDefined(useIsBeingCovered() ? undefined : current))
  return { ...shown, isOld: shown?.key !== key, isMissing: !current && !pending, failed, refetch }
}

/** So that the next record is there as soon as somebody goes on to it. */
export function useLoadAhead(entity: EntityType, [next, previous]: Ids, fields: AnyShape, vars?: AnyRequest['vars']) {
  const ahead = { once: true, background: true }
  useDataProvider({ ...requestOf(entity, [next], fields, vars), ...ahead }, next === undefined, MOST)
  useDataProvider({ ...requestOf(entity, [previous], fields, vars), ...ahead }, previous === undefined, MOST)
}

const requestOf = (
  entity: EntityType,
  ids: readonly unknown[],
  fields: AnyShape,
  vars: AnyRequest['vars'],
): AnyRequest => ({
  untyped: true,
  batch: 'preview',
  entity,
  data: fields,
  vars,
  filter: [{ id: { $in: ids } }],
})
