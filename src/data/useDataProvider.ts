import { useApolloClient } from '@apollo/client/react'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { isEqual } from '../lib/equal.ts'
import type { DataShape, RecordOf } from '../model/fields.ts'
import type { Entities, EntityType } from '../model/index.ts'
import { linkedKinds } from './containedRecords.ts'
import type { EntityEvent } from './entityChanges.ts'
import { useEntityChangedRefetch, useLinkedRecordsChanged } from './events.tsx'
import { useStoredFirstRequest } from './firstRequest.ts'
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
  /** The rows by position in the whole list; null where a page has not loaded yet. */
  data: Row[]
  /** The number of matching records on the server. */
  total: number
  /** A request is in progress, even if only to refresh the data. */
  loading: boolean
  /** The data does not match the request yet, or is being reloaded. */
  pending: boolean
  /** The request has failed, and the user has seen a message. */
  failed: boolean
  /** Loads the rows between two indexes, both included. */
  fetchMore: (startIndex: number, stopIndex: number) => Promise<void>
  /**
   * Reports the visible rows of a list that draws only some of them. Missing and outdated rows there are loaded. After
   * a change only the visible rows reload, the others when they become visible. Without a report, all loaded rows count
   * as visible.
   */
  visible: (firstIndex: number, lastIndex: number) => void
  /** Reloads the visible rows. Any number of calls during a reload cause one more reload. */
  refetch: () => Promise<void>
}

/** Rows of a paged list may be missing; a list without pages is always complete. */
type Loaded<E extends EntityType, Row> = Entities[E] extends { paged: true } ? Row | null : Row

/** The page size for lists that are loaded completely. None of them is longer. */
export const WHOLE_LIST = 10_000

/** Reads records page by page. The request may be a new object at every render as long as its content is the same. */
export function useDataProvider(request: AnyRequest, querySize?: number): DataProviderResult<AnyRecord | null>
export function useDataProvider<
  E extends EntityType,
  const S extends DataShape<E>,
  const F extends DataFilter,
  const P extends string,
>(request: DataRequest<E, S, F, P>, querySize?: number): DataProviderResult<Loaded<E, RecordOf<E, S>>>
export function useDataProvider(request: Request, querySize = 100): DataProviderResult<AnyRecord | null> {
  const client = useApolloClient()
  const { batch, background, entity, live = false, once = false } = request
  const wanted = textOf(request)
  const list = useListQuery(wanted, querySize)
  useStoredFirstRequest(request.first ? wanted : undefined, querySize)
  const [shown, show] = useState(nothing)
  const watch = useRef<PagedList>(null)
  if (!list && shown !== nothing) show(nothing)
  // Shows cached rows in this render, not after it.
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
  // A failed refresh in the background shows no message, because it is retried.
  const renew = () => watch.current?.refetch({ background: true })
  useEntityChangedRefetch({
    entity: live === true ? entity : live || [],
    disabled: !live || !list,
    refetch: renew,
    take: (event) => {
      const { saved, isWhole = false } = answerOf(event, request) ?? {}
      return !!saved && !!watch.current?.take(saved) && isWhole
    },
  })
  const linked = live === true && list ? linkedKinds(request.data, entity) : []
  useLinkedRecordsChanged(linked, !linked.length, (changed) => watch.current?.renew(changed))

  // The rows of the previous request stay until the new one is answered.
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

/**
 * Returns the requested fields that the result of a save contains, if the record is requested by id. Without `isWhole`
 * some are missing, so the record is also reloaded. Until then it shows these fields, so that the user does not type
 * into an old text.
 */
function answerOf(event: EntityEvent, { entity, data, filter = [], vars }: Request) {
  if (event.type === 'delete' || event.entity !== entity || !event.data) return undefined
  if (filter.length !== 1 || !('id' in filter[0]!) || vars) return undefined
  const { fields = {}, data: record } = event
  const shared = Object.entries(data).filter(([name, shape]) => isEqual(fields[name as keyof typeof fields], shape))
  const saved: AnyRecord = { id: record.id, ...Object.fromEntries(shared.map(([name]) => [name, record[name]])) }
  return { saved, isWhole: isEqual(fields, data) }
}

const textOf = ({ skip, live: _, first: __, ...request }: Request) => (skip ? undefined : JSON.stringify(request))

/**
 * The query of a request; the same object while the request has the same content. Returning to an earlier request
 * creates a new object, so that it is sent again.
 */
const useListQuery = (wanted: string | undefined, querySize: number): ListQuery | undefined =>
  useMemo(() => (wanted ? { ...listQueryOf(wanted, querySize) } : undefined), [wanted, querySize])

interface Shown extends ListState {
  list?: ListQuery
}
const nothing: Shown = { data: [], total: 0, loading: true, pending: true, failed: false }

/** Returns the old object if nothing has changed, so that nothing is redrawn. */
const updated = (before: Shown, change: Partial<Shown>): Shown =>
  Object.entries(change).every(([key, value]) => before[key as keyof Shown] === value)
    ? before
    : { ...before, ...change }

/** The failure has already been shown, so callers need not catch it. */
function quiet(work: Promise<void> = Promise.resolve()) {
  work.catch(() => {})
  return work
}
