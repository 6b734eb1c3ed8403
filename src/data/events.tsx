import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, use, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { repeat, retry } from 'rxjs'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { invariant } from '../lib/invariant.ts'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { reconnected } from './apiClient.tsx'
import type { ChangeType } from './enums.ts'

/** What this page has changed itself. */
export type EntityEvent =
  | { type: 'upsert'; entity: EntityType; data?: Record<string, unknown> }
  /** The ids that were to be deleted: the server may have kept some. */
  | { type: 'delete'; entity: EntityType; ids: readonly (number | string)[] }

type Listener = (event: EntityEvent) => void
interface EntityEvents {
  emit: (event: EntityEvent) => void
  /** Answers the function that ends the subscription. */
  subscribe: (listener: Listener) => () => void
}

const EntityEventsContext = createContext<EntityEvents | null>(null)

/** Carries changes between the screens of a page. */
export function EntityEventsContextProvider({ children }: { children: ReactNode }) {
  const [events] = useState(createEntityEvents)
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

/** A change that the server announces, whoever made it. */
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

/** Hears of changes on the server for as long as the component is there. */
export function useEntityChanged({
  entity = [],
  objectsType = [],
  disabled = false,
  changeType = null,
  tenantId,
  objectLockEntity,
  onEntityChanged,
}: ChangeOptions & { onEntityChanged: (info: EntityChangedInfo) => void }) {
  const client = useApolloClient()
  const { activeTenant } = useTenant()
  const onChange = useEffectEvent(onEntityChanged)
  const variables = JSON.stringify({
    changeType,
    objectType: [...objectsType, ...[entity].flat().map((one) => ObjectTypeByEntity[one] ?? null)],
    tenantId: tenantId ?? activeTenant,
    objectLockObjectType: objectLockEntity && ObjectTypeByEntity[objectLockEntity],
  })
  useEffect(() => {
    if (disabled) return
    const listening = client
      .subscribe<{ entityChanged: EntityChangedInfo }>({
        query: ENTITY_CHANGED,
        variables: JSON.parse(variables),
        fetchPolicy: 'no-cache',
      })
      // The connection comes back by itself; a subscription that the server ended is made anew.
      .pipe(repeat({ delay: RENEWAL }), retry({ delay: RENEWAL }))
      .subscribe(({ data }) => data && onChange(data.entityChanged))
    return () => listening.unsubscribe()
  }, [client, variables, disabled])
}

const RENEWAL = 10_000

/** Calls `refetch` after changes on the server: once for many at a time, and after the connection was lost. */
export function useEntityChangedRefetch({
  refetch,
  skipIfCurrentUser = false,
  ...options
}: ChangeOptions & {
  refetch: () => unknown
  /** Leaves out what the signed-in user has changed himself. */
  skipIfCurrentUser?: boolean
}) {
  const userCode = useUser()?.benutzerCode
  const latest = useLatest(refetch)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const refetchSoon = useCallback(() => {
    timer.current ??= setTimeout(() => {
      timer.current = undefined
      latest.current()
    }, BURST)
  }, [latest])

  useEntityChanged({
    ...options,
    onEntityChanged: ({ changedBy }) => {
      if (!skipIfCurrentUser || String(changedBy) !== String(userCode)) refetchSoon()
    },
  })
  const { disabled } = options
  useEffect(() => {
    if (disabled) return
    const back = reconnected.subscribe(refetchSoon)
    return () => {
      back.unsubscribe()
      clearTimeout(timer.current)
      timer.current = undefined
    }
  }, [refetchSoon, disabled])
}

/** Milliseconds in which changes count as one. */
const BURST = 500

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

function createEntityEvents(): EntityEvents {
  const listeners = new Set<Listener>()
  return {
    emit: (event) => {
      for (const listener of [...listeners]) listener(event)
    },
    subscribe: (listener) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
