import { useApolloClient } from '@apollo/client/react'
import { useDeferredValue, useMemo } from 'react'
import { keepSaved } from '../../data/knownAnswers.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { type AnyRequest, type AnyShape, listQueryOf } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import type { EntityType } from '../../model/index.ts'
import { useIsBeingCovered } from '../../ui/screens/shellState.ts'
import type { FormValues } from '../record/values.ts'

type Ids = readonly (number | string)[]

/** The highest number of records that are loaded and can be changed at once. */
const MOST = 100

/**
 * Loads the selected records and keeps them up to date. While others are loading, the previous ones stay and `isOld` is
 * true. They also stay while `isHeld`, because a choice made in them is still on its way. `isMissing` means that the server
 * does not have all of them.
 */
export function useRecordsByIds(
  entity: EntityType,
  ids: Ids,
  fields: AnyShape,
  vars: AnyRequest['vars'],
  isHeld: boolean,
) {
  const wanted = ids.slice(0, MOST)
  const key = wanted.join()
  const request = requestOf(entity, wanted, fields, vars)
  const { data, pending, failed, refetch } = useDataProvider({ ...request, live: true, skip: !ids.length }, MOST)
  const current = useMemo(() => {
    // The result can also contain others: for a moment the previous records, and all records of short lists.
    const asked = new Set(key.split(','))
    const records = data.filter((record): record is FormValues => asked.has(String(record?.id)))
    return records.length === asked.size ? { key, records } : undefined
  }, [data, key])
  // Deferred, because a form that a double click opens has priority.
  const shown = useDeferredValue(useLastDefined(useIsBeingCovered() || isHeld ? undefined : current))
  return { ...shown, isOld: shown?.key !== key, isMissing: !current && !pending, failed, refetch }
}

/** Returns a function that stores a record after a save, because the user may have left it by then. */
export function useKeepSaved(entity: EntityType, ids: Ids, fields: AnyShape, vars?: AnyRequest['vars']) {
  const client = useApolloClient()
  return (saved: FormValues) =>
    ids.length === 1 &&
    keepSaved(client, listQueryOf(JSON.stringify(requestOf(entity, ids, fields, vars)), MOST), saved)
}

/** Returns a function that reads the newest version of the records that still exist, without a message if that fails. */
export function useReadByIds(entity: EntityType, ids: Ids, fields: AnyShape, vars?: AnyRequest['vars']) {
  const read = useReadRecords()
  return async () => {
    const found = await read({ ...requestOf(entity, ids, fields, vars), background: true }, MOST)
    return found.filter(({ id }) => ids.some((one) => String(one) === String(id))) as FormValues[]
  }
}

/** Loads the neighbouring records, so that they appear immediately. */
export function useLoadAhead(entity: EntityType, [next, previous]: Ids, fields: AnyShape, vars?: AnyRequest['vars']) {
  const ahead = { once: true, background: true }
  useDataProvider({ ...requestOf(entity, [next], fields, vars), ...ahead, skip: next === undefined }, MOST)
  useDataProvider({ ...requestOf(entity, [previous], fields, vars), ...ahead, skip: previous === undefined }, MOST)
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
