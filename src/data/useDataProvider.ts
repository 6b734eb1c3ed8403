import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { isEqual } from '../lib/equal.ts'
import type { DataShape, RecordOf } from '../model/fields.ts'
import type { Entities, EntityType } from '../model/index.ts'
import type { EntityEvent } from './entityChanges.ts'
import { useEntityChangedRefetch, useLinkedRecordsChanged } from './events.tsx'
import { linkedKinds } from './linkedRecords.ts'
import { knownList, type ListState, type PagedList, watchPagedList } from './pagedList.ts'
import {
  type AnyRecord,
  type AnyRequest,
  type DataFilter,
  type DataRequest,
  type ListQuery,
  listQueryOf,
  type Request,
} from './request.ts'

export interface DataProviderResult<Row> {
  /** The rows at their positions in the whole list; null where none was loaded yet. */
  data: Row[]
  /** How many records the server has. */
  total: number
  /** An answer is on its way, be it only to refresh what is shown. */
  loading: boolean
  /** What is shown does not answer the request yet, or is being loaded again. */
  pending: boolean
  /** The request was answered with an error, which the user has seen. */
  failed: boolean
  /** Loads the rows from one index to another, both included. */
  fetchMore: (startIndex: number, stopIndex: number) => Promise<void>
  /**
   * A list that draws only some of its rows says which are in sight, whenever that changes: what is missing there is
   * loaded, and what has grown old. After a change only these rows are asked for again, the others when they come into
   * sight. Where nobody says so, all that was loaded counts as in sight.
   */
  visible: (firstIndex: number, lastIndex: number) => void
  /** Loads again what is in sight. Calls while it runs cause one more run, however many they are. */
  refetch: () => Promise<void>
}

/** A page of a long list may be missing; a list without pages is always whole. */
type Loaded<E extends EntityType, Row> = Entities[E] extends { paged: true } ? Row | null : Row

/** As a page size, more than any list has that is shown as a whole. */
export const WHOLE_LIST = 10_000

/** Reads records, page by page. The request may be a new object on every render as long as it says the same. */
export function useDataProvider(
  request: AnyRequest,
  skip?: boolean,
  querySize?: number,
): DataProviderResult<AnyRecord | null>
export function useDataProvider<
  E extends EntityType,
  const S extends DataShape<E>,
  const F extends DataFilter,
  const P extends string,
>(request: DataRequest<E, S, F, P>, skip?: boolean, querySize?: number): DataProviderResult<Loaded<E, RecordOf<E, S>>>
export function useDataProvider(request: Request, skip = false, querySize = 100): DataProviderResult<AnyRecord | null> {
  const client = useApolloClient()
  const list = useListQuery(request, querySize, skip)
  const { batch, background, entity, live = false, once = false } = request
  const [shown, show] = useState(nothing)
  const watch = useRef<PagedList>(null)
  if (!list && shown !== nothing) show(nothing)
  // What is known already is drawn with all the rest, not a moment later.
  const known = list && list !== shown.list && knownList(client, list, once)
  if (known) show({ ...known, list })

  useEffect(() => {
    if (!list) return
    const started = watchPagedList(client, list, { batch, background, once }, (change) =>
      show((before) => updated(before, { ...change, list })),
    )
    watch.current = started
    return () => {
      started.stop()
      watch.current = null
    }
  }, [client, list, batch, background, once])

  const fetchMore = useCallback(
    (startIndex: number, stopIndex: number) => quiet(watch.current?.fetchMore(startIndex, stopIndex)),
    [],
  )
  const visible = useCallback((first: number, last: number) => watch.current?.visible(first, last), [])
  const refetch = useCallback(() => quiet(watch.current?.refetch()), [])
  // What nobody has asked for fails in silence: it is tried again.
  const renew = () => watch.current?.refetch({ background: true })
  useEntityChangedRefetch({
    entity: live === true ? entity : live || [],
    disabled: !live || !list,
    refetch: renew,
    take: (event) => {
      const saved = answerOf(event, request)
      return !!saved && !!watch.current?.take(saved)
    },
  })
  const linked = live === true && list ? linkedKinds(request.data, entity) : []
  useLinkedRecordsChanged(linked, !linked.length, (changed) => watch.current?.renew(changed))

  // The rows of the request before stand in until the new one is answered.
  const isAnswered = shown.list === list
  return {
    data: list ? shown.data : nothing.data,
    total: list ? shown.total : 0,
    loading: !!list && (!isAnswered || shown.loading),
    pending: !!list && (!isAnswered || shown.pending),
    failed: !!list && isAnswered && shown.failed,
    fetchMore,
    visible,
    refetch,
  }
}

/** What a save has answered, if that is all that the request asks: the same fields of a record that is named by its id. */
function answerOf(event: EntityEvent, { entity, data, filter = [], vars }: Request) {
  if (event.type === 'delete' || event.entity !== entity) return undefined
  const isById = filter.length === 1 && 'id' in filter[0]! && !vars
  return isById && isEqual(event.fields, data) ? event.data : undefined
}

/**
 * The query of a request; the same object for as long as the request says the same. Who comes back to an earlier request
 * asks anew, so that is another.
 */
function useListQuery(request: Request, querySize?: number, skip = false): ListQuery | undefined {
  const wanted = skip || request.skip ? undefined : JSON.stringify({ ...request, live: undefined })
  return useMemo(() => (wanted ? { ...listQueryOf(wanted, querySize) } : undefined), [wanted, querySize])
}

interface Shown extends ListState {
  list?: ListQuery
}
const nothing: Shown = { data: [], total: 0, loading: true, pending: true, failed: false }

/** The same object when nothing in it has changed: then nothing is drawn again. */
const updated = (before: Shown, change: Partial<Shown>): Shown =>
  Object.entries(change).every(([key, value]) => before[key as keyof Shown] === value)
    ? before
    : { ...before, ...change }

/** A failure was shown where it happened: who does not wait for the promise need not catch it. */
function quiet(work: Promise<void> = Promise.resolve()) {
  work.catch(() => {})
  return work
}
