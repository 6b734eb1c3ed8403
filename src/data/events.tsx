import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { filter, NEVER } from 'rxjs'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useRequired } from '../lib/useRequired.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { isPassing, reconnected } from './apiClient.tsx'
import { type RecordKeys, recordKeys } from './containedRecords.ts'
import {
  areSameRecords,
  createEntityEvents,
  type EntityChangedInfo,
  type EntityEvent,
  type EntityEvents,
  isAbout,
  type Listener,
  objectTypesOf,
} from './entityChanges.ts'
import type { ChangeType } from './enums.ts'
import { forgetRecords } from './knownAnswers.ts'

const EntityEventsContext = createContext<EntityEvents | null>(null)

/** Passes changes of records between the screens of a page. */
export function EntityEventsContextProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const userCode = useUser()?.benutzerCode
  const events = useMemo(() => createEntityEvents(client, userCode), [client, userCode])
  useEffect(() => {
    const back = reconnected.subscribe(() => forgetRecords(client, () => true))
    return () => back.unsubscribe()
  }, [client])
  return <EntityEventsContext value={events}>{children}</EntityEventsContext>
}

export const useEntityEventsContext = () =>
  useRequired(EntityEventsContext, 'useEntityEventsContext must be used within <EntityEventsContextProvider>')

/** Calls `listener` for every record that this page saves or deletes. */
export function useEntityEvents(listener: Listener) {
  const { subscribe } = useEntityEventsContext()
  const onEvent = useEffectEvent(listener)
  useEffect(() => subscribe((...event) => onEvent(...event)), [subscribe])
}

interface ChangeOptions {
  entity?: EntityType | readonly EntityType[]
  changeType?: readonly ChangeType[] | null
  /** Only with the entity "objectLock": the kind of the locked records. */
  objectLockEntity?: EntityType
  disabled?: boolean
}

/** The variables of the server's subscription, as JSON. Undefined for records that the server does not announce. */
function subscriptionOf(
  { entity = [], changeType = null, objectLockEntity }: ChangeOptions,
  activeTenant: number | null,
) {
  const objectType = [entity].flat().flatMap(objectTypesOf)
  if (!objectType.length) return undefined
  return JSON.stringify({
    changeType,
    objectType,
    tenantId: activeTenant,
    objectLockObjectType: objectLockEntity && ObjectTypeByEntity[objectLockEntity],
  })
}

/** Calls back when the server announces a change, but not for changes of this page. */
export function useEntityChanged({
  onEntityChanged,
  ...options
}: ChangeOptions & { onEntityChanged: (info: EntityChangedInfo) => void }) {
  const { elsewhere } = useEntityEventsContext()
  const { activeTenant } = useTenant()
  const onChange = useEffectEvent(onEntityChanged)
  const subscription = options.disabled ? undefined : subscriptionOf(options, activeTenant)
  useEffect(() => {
    if (!subscription) return
    const listening = elsewhere(subscription).subscribe((info) => onChange(info))
    return () => listening.unsubscribe()
  }, [elsewhere, subscription])
}

/**
 * Returns a function that follows the changes made elsewhere to one record, or to all of a kind, for code that
 * subscribes in an event handler.
 */
export function useNews() {
  const { elsewhere } = useEntityEventsContext()
  const { activeTenant } = useTenant()
  return useCallback(
    (entity: EntityType, id?: unknown) => {
      const subscription = subscriptionOf({ entity }, activeTenant)
      return subscription
        ? elsewhere(subscription).pipe(filter((info) => id === undefined || isAbout(info, id)))
        : NEVER
    },
    [elsewhere, activeTenant],
  )
}

/**
 * Calls `refetch` when the data may be outdated: immediately after a change on this page, once for a series of changes
 * elsewhere, and after the connection was lost. Retries when it fails. `live` requests do this automatically.
 */
export function useEntityChangedRefetch({
  refetch,
  ignoreOwn = false,
  take,
  ...options
}: ChangeOptions & {
  refetch: () => unknown
  /** Ignores changes of this page. */
  ignoreOwn?: boolean
  /** Uses the result of a change on this page instead of a new request. Returns false if that is not possible. */
  take?: (event: EntityEvent) => boolean
}) {
  const { entity = [], disabled = false } = options
  const schedule = useSchedule(refetch, disabled)
  useEntityEvents((event) => {
    const isMeant = [entity].flat().some((one) => areSameRecords(one, event.entity))
    if (!disabled && !ignoreOwn && isMeant && !take?.(event)) schedule.in(0)
  })
  useEntityChanged({ ...options, onEntityChanged: () => schedule.in(BURST) })
  useEffect(() => {
    if (disabled) return
    const back = reconnected.subscribe(() => schedule.in(BURST))
    return () => back.unsubscribe()
  }, [schedule, disabled])
}

/**
 * Calls `renew` with the linked records that have changed, once for a series of changes. The caller can then reload
 * only if it shows one of them. A failed call is repeated, but without the records of that call.
 */
export function useLinkedRecordsChanged(
  kinds: readonly EntityType[],
  disabled: boolean,
  renew: (changed: RecordKeys) => unknown,
) {
  const changed = useRef(new Set<string>())
  const schedule = useSchedule(() => {
    const records = changed.current
    changed.current = new Set()
    return renew(records)
  }, disabled)
  const note = (entity: EntityType, ids: readonly unknown[], wait: number) => {
    for (const key of ids.flatMap((id) => recordKeys(entity, id))) changed.current.add(key)
    schedule.in(wait)
  }
  useEntityEvents((event) => {
    if (disabled || !kinds.includes(event.entity)) return
    if (event.type === 'delete') note(event.entity, event.ids, 0)
    else if (!event.isNew && event.data) note(event.entity, [event.data.id], 0)
  })
  useEntityChanged({
    entity: kinds,
    changeType: ['ITEM_UPDATED', 'ITEM_DELETED'],
    disabled,
    onEntityChanged: ({ objType, objCode, objId }) => {
      const entity = kinds.find((kind) => objectTypesOf(kind).includes(objType))
      if (entity) note(entity, [objCode ?? objId], LINKED_BURST)
    },
  })
}

/** Retries a failed query automatically. `useDataProvider` does this itself. */
export function useAskAgain({ error, refetch }: { error?: unknown; refetch: () => Promise<unknown> }) {
  useEffect(() => {
    if (!error) return
    const timer = askLater(error, () => void refetch().catch(() => {}))
    return () => clearTimeout(timer)
  }, [error, refetch])
}

/** Retries after a delay, unless the server has refused the request. Returns the timer. */
export const askLater = (error: unknown, ask: () => void) => (isPassing(error) ? setTimeout(ask, RETRY) : undefined)

/** How long changes are collected before one request, in ms. */
const BURST = 500
/**
 * How long changes of linked records are collected, in ms. This is longer, because many lists show them and other users
 * may save one repeatedly.
 */
const LINKED_BURST = 2000
/** The delay before a failed request is retried, in ms. */
const RETRY = 10_000

/** A schedule that stops when the component unmounts. */
function useSchedule(task: () => unknown, disabled: boolean) {
  const [schedule] = useState(createSchedule)
  const run = useEffectEvent(task)
  useEffect(() => {
    if (disabled) return
    schedule.start(async () => run())
    return schedule.stop
  }, [schedule, disabled])
  return schedule
}

/** Runs a task once for all calls that are waiting. The earliest due time counts. */
function createSchedule() {
  let task: () => Promise<unknown> = async () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = Number.POSITIVE_INFINITY
  const stop = () => {
    clearTimeout(timer)
    due = Number.POSITIVE_INFINITY
  }
  const run = () => {
    stop()
    const current = task
    current().catch(() => current === task && later(RETRY))
  }
  const later = (wait: number) => {
    if (Date.now() + wait >= due) return
    stop()
    due = Date.now() + wait
    timer = setTimeout(run, wait)
  }
  return {
    in: later,
    start: (next: typeof task) => {
      task = next
    },
    stop: () => {
      task = async () => {}
      stop()
    },
  }
}
