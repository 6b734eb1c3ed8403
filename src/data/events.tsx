import { type ApolloClient, gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, use, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { filter, mergeMap, type Observable, repeat, retry, share } from 'rxjs'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { invariant } from '../lib/invariant.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { reconnected } from './apiClient.tsx'
import type { ChangeType } from './enums.ts'

/** What this page has changed itself. */
export type EntityEvent =
  /** Without data it is not said which records. */
  | { type: 'upsert'; entity: EntityType; data?: Record<string, unknown> }
  | { type: 'delete'; entity: EntityType; ids: readonly (number | string)[] }

type Listener = (event: EntityEvent) => void
interface EntityEvents {
  /**
   * Everything that changes records goes through here, be it a mutation or a request to a REST path: it says what has
   * changed, so that whoever shows such records asks again.
   */
  change: <T>(work: Promise<T>, changed: (answer: T) => EntityEvent | undefined) => Promise<T>
  emit: (event: EntityEvent) => void
  /** Answers the function that ends the subscription. */
  subscribe: (listener: Listener) => () => void
  /** What is changed elsewhere: by colleagues, by this user's other tabs, by the server itself. */
  elsewhere: (variables: string) => Observable<EntityChangedInfo>
}

const EntityEventsContext = createContext<EntityEvents | null>(null)

/** Carries changes between the screens of a page. */
export function EntityEventsContextProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const userCode = useUser()?.benutzerCode
  const events = useMemo(() => createEntityEvents(client, userCode), [client, userCode])
  return <EntityEventsContext value={events}>{children}</EntityEventsContext>
}

export function useEntityEventsContext() {
  const events = use(EntityEventsContext)
  invariant(events, 'useEntityEventsContext must be used within <EntityEventsContextProvider>')
  return events
}

/** Hears of every record that this page saves or deletes. */
export function useEntityEvents(listener: Listener) {
  const { subscribe } = useEntityEventsContext()
  const onEvent = useEffectEvent(listener)
  useEffect(() => subscribe((event) => onEvent(event)), [subscribe])
}

/** A change that the server announces. */
export interface EntityChangedInfo {
  changedBy: number | null
  changeId: string
  changeType: ChangeType
  tenantId: number
  objCode: number | null
  objId: string
  objType: string
  subObjectType: string | null
}

interface ChangeOptions {
  entity?: EntityType | readonly EntityType[]
  /** Object types of the server for kinds of record that are no entity here. */
  objectsType?: readonly string[]
  changeType?: readonly ChangeType[] | null
  tenantId?: number
  /** With the entity "objectLock": whose locks are meant. */
  objectLockEntity?: EntityType
  disabled?: boolean
}

/** Listens to the server for as long as the component is there. What this page changed itself is left out. */
export function useEntityChanged({
  entity = [],
  objectsType = [],
  disabled = false,
  changeType = null,
  tenantId,
  objectLockEntity,
  onEntityChanged,
}: ChangeOptions & { onEntityChanged: (info: EntityChangedInfo) => void }) {
  const { elsewhere } = useEntityEventsContext()
  const { activeTenant } = useTenant()
  const onChange = useEffectEvent(onEntityChanged)
  const objectType = [...objectsType, ...[entity].flat().flatMap(objectTypesOf)]
  const variables = JSON.stringify({
    changeType,
    objectType,
    tenantId: tenantId ?? activeTenant,
    objectLockObjectType: objectLockEntity && ObjectTypeByEntity[objectLockEntity],
  })
  const isListening = !disabled && objectType.length > 0
  useEffect(() => {
    if (!isListening) return
    const listening = elsewhere(variables).subscribe((info) => onChange(info))
    return () => listening.unsubscribe()
  }, [elsewhere, variables, isListening])
}

/** How the server announces records that have no object type of their own, or several. */
const announcedAs: Partial<Record<EntityType, readonly string[]>> = {
  contact: ['KUNDENANSPRECHPARTNER', 'LIEFERANTENANSPRECHPARTNER'],
  notification: ['UNREAD_NOTIFICATION', 'MENTION'],
}
const objectTypesOf = (entity: EntityType) => announcedAs[entity] ?? ObjectTypeByEntity[entity] ?? []

/**
 * Calls `refetch` whenever what it reads may be old: at once after a change of this page's own, once for a burst of
 * changes made elsewhere, when the connection was lost meanwhile, and again after it has failed. Requests that are
 * `live` have this built in.
 */
export function useEntityChangedRefetch({
  refetch,
  ignoreOwn = false,
  ...options
}: ChangeOptions & {
  refetch: () => unknown
  /** What this page does itself makes no difference to it. */
  ignoreOwn?: boolean
}) {
  const { entity = [], disabled = false } = options
  const ask = useEffectEvent(refetch)
  const [schedule] = useState(createSchedule)

  useEntityEvents((event) => {
    if (!disabled && !ignoreOwn && [entity].flat().includes(event.entity)) schedule.in(0)
  })
  useEntityChanged({ ...options, onEntityChanged: () => schedule.in(BURST) })
  useEffect(() => {
    if (disabled) return
    schedule.start(async () => ask())
    const back = reconnected.subscribe(() => schedule.in(BURST))
    return () => {
      back.unsubscribe()
      schedule.stop()
    }
  }, [schedule, disabled])
}

/** Milliseconds in which changes count as one. */
const BURST = 500
/** Milliseconds after which what has failed is tried again, and a subscription that the server ended is made anew. */
const RENEWAL = 10_000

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
    current().catch(() => current === task && later(RENEWAL))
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

const ENTITY_CHANGED = gql`
  subscription EntityChanged(
    $objectType: [ObjectType]
    $changeType: [ChangeType]
    $tenantId: Int
    $objectLockObjectType: ObjectType
  ) {
    entityChanged: entityChangend(
      objectType: $objectType
      changeType: $changeType
      tenantCode: $tenantId
      objectLockObjectType: $objectLockObjectType
    ) {
      changedBy
      changeId
      changeType
      tenantId: mandantenCode
      objCode
      objId
      objType
      subObjectType
    }
  }
`

function createEntityEvents(client: ApolloClient, userCode: number | undefined): EntityEvents {
  const listeners = new Set<Listener>()
  const emit = (event: EntityEvent) => {
    own.push(event)
    for (const listener of [...listeners]) listener(event)
  }

  const running = new Set<Promise<unknown>>()
  const own = ownChanges()
  const streams = new Map<string, Observable<EntityChangedInfo>>()
  return {
    emit,
    change: async (work, changed) => {
      running.add(work)
      try {
        const answer = await work
        const event = changed(answer)
        if (event) emit(event)
        return answer
      } finally {
        running.delete(work)
      }
    },
    subscribe: (listener) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    elsewhere: (variables) => {
      const known = streams.get(variables)
      if (known) return known
      const isEcho = own.listener()
      const stream = client
        .subscribe<{ entityChanged: EntityChangedInfo }>({
          query: ENTITY_CHANGED,
          variables: JSON.parse(variables),
          fetchPolicy: 'no-cache',
        })
        .pipe(
          // The connection comes back by itself; a subscription that the server ended is made anew.
          repeat({ delay: RENEWAL }),
          retry({ delay: RENEWAL }),
          mergeMap(async ({ data }) => {
            const info = data?.entityChanged
            if (!info || String(info.changedBy) !== String(userCode)) return info
            // The server often tells of a change before it has answered whoever made it.
            await Promise.allSettled(running)
            return isEcho(info) ? undefined : info
          }),
          filter((info) => !!info),
          share(),
        )
      streams.set(variables, stream)
      return stream
    },
  }
}

/** Tells the server's announcements of this page's own changes from those of the same user elsewhere. */
function ownChanges() {
  interface OwnChange {
    at: number
    types: readonly string[]
    /** Undefined when nobody knows which record it was. */
    id?: string
    heardBy: Set<unknown>
  }
  let changes: OwnChange[] = []
  return {
    push: (event: EntityEvent) => {
      const at = Date.now()
      const types = [objectTypesOf(event.entity)].flat()
      const ids = event.type === 'delete' ? event.ids : [event.data?.id]
      changes = changes.filter((change) => change.at > at - RENEWAL)
      for (const id of ids)
        changes.push({ at, types, id: id === undefined ? undefined : String(id), heardBy: new Set() })
    },
    /** For one subscription: each change is announced once. */
    listener: () => {
      const listener = {}
      return ({ objType, objCode, objId }: EntityChangedInfo) => {
        const found = changes.find(
          ({ at, types, id, heardBy }) =>
            at > Date.now() - RENEWAL &&
            !heardBy.has(listener) &&
            types.includes(objType) &&
            (id === undefined || id === String(objCode) || id === String(objId)),
        )
        found?.heardBy.add(listener)
        return !!found
      }
    },
  }
}
