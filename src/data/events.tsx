import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { filter, NEVER } from 'rxjs'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useRequired } from '../lib/useRequired.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { isPassing, reconnected } from './apiClient.tsx'
import {
  createEntityEvents,
  type EntityChangedInfo,
  type EntityEvent,
  type EntityEvents,
  isAbout,
  type Listener,
  objectTypesOf,
} from './entityChanges.ts'
import type { ChangeType } from './enums.ts'
import { type RecordKeys, recordKeys } from './linkedRecords.ts'

const EntityEventsContext = createContext<EntityEvents | null>(null)

/** Carries changes between the screens of a page. */
export function EntityEventsContextProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const userCode = useUser()?.benutzerCode
  const events = useMemo(() => createEntityEvents(client, userCode), [client, userCode])
  return <EntityEventsContext value={events}>{children}</EntityEventsContext>
}

export const useEntityEventsContext = () =>
  useRequired(EntityEventsContext, 'useEntityEventsContext must be used within <EntityEventsContextProvider>')

/** Hears of every record that this page saves or deletes. */
export function useEntityEvents(listener: Listener) {
  const { subscribe } = useEntityEventsContext()
  const onEvent = useEffectEvent(listener)
  useEffect(() => subscribe((...event) => onEvent(...event)), [subscribe])
}

interface ChangeOptions {
  entity?: EntityType | readonly EntityType[]
  changeType?: readonly ChangeType[] | null
  /** With the entity "objectLock": whose locks are meant. */
  objectLockEntity?: EntityType
  disabled?: boolean
}

/** The server's subscription for such changes, as JSON; none for kinds of record that it does not announce. */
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

/** Listens to the server for as long as the component is there. What this page changed itself is left out. */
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

/** What is changed elsewhere in one record, for whoever begins to listen at a click. */
export function useNewsOfRecord() {
  const { elsewhere } = useEntityEventsContext()
  const { activeTenant } = useTenant()
  return useCallback(
    (entity: EntityType, id: unknown) => {
      const subscription = subscriptionOf({ entity }, activeTenant)
      return subscription ? elsewhere(subscription).pipe(filter((info) => isAbout(info, id))) : NEVER
    },
    [elsewhere, activeTenant],
  )
}

/**
 * Calls `refetch` whenever what it reads may be old: at once after a change of this page's own, once for a burst of
 * changes made elsewhere, when the connection was lost meanwhile, and again after it has failed. Requests that are
 * `live` have this built in.
 */
export function useEntityChangedRefetch({
  refetch,
  ignoreOwn = false,
  take,
  ...options
}: ChangeOptions & {
  refetch: () => unknown
  /** What this page does itself makes no difference to it. */
  ignoreOwn?: boolean
  /** Takes over what an own change has answered; false where one has to ask. */
  take?: (event: EntityEvent) => boolean
}) {
  const { entity = [], disabled = false } = options
  const schedule = useSchedule(refetch, disabled)
  useEntityEvents((event) => {
    const types = objectTypesOf(event.entity)
    const isMeant = [entity]
      .flat()
      .some((one) => one === event.entity || objectTypesOf(one).some((type) => types.includes(type)))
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
 * Says which records of other kinds were changed that a list may show, all of a moment at once: whoever has none of them
 * in sight need not ask. A failed `renew` is called again, without those of before.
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

/** Tries a query again that has failed, also when nothing on the page says so. `useDataProvider` does it by itself. */
export function useAskAgain({ error, refetch }: { error?: unknown; refetch: () => Promise<unknown> }) {
  useEffect(() => {
    if (!error) return
    const timer = askLater(error, () => void refetch().catch(() => {}))
    return () => clearTimeout(timer)
  }, [error, refetch])
}

/** Asks again after a while, unless the server has refused. Answers the timer. */
export const askLater = (error: unknown, ask: () => void) => (isPassing(error) ? setTimeout(ask, RETRY) : undefined)

/** Milliseconds in which changes count as one. */
const BURST = 500
/** The same for records that are only linked: many lists show them, and a colleague may save one again and again. */
const LINKED_BURST = 2000
/** Milliseconds after which what has failed is tried again. */
const RETRY = 10_000

/** A schedule for as long as the component is there. */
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

/** Runs a task once for all that is wished until then; the earliest wish counts. */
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
