import { type ApolloClient, gql } from '@apollo/client'
import { defer, filter, finalize, mergeMap, type Observable, share, tap, timer } from 'rxjs'
import { type EntityType, entities } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import type { ChangeType } from './enums.ts'
import { forgetRecords } from './knownAnswers.ts'
import type { AnyShape } from './request.ts'

/** A change that this page has made. */
export type EntityEvent =
  /** Without data, any record may have changed. `fields` is the selection that `data` contains. */
  | { type: 'upsert'; entity: EntityType; data?: Record<string, unknown>; fields?: AnyShape; isNew?: boolean }
  | { type: 'delete'; entity: EntityType; ids: readonly (number | string)[] }

export type Listener = (event: EntityEvent) => void
export interface EntityEvents {
  /**
   * Runs a mutation or REST request that changes records and then emits the change, so that lists with such records
   * reload. All changes of records must use it.
   */
  change: <T>(work: Promise<T>, changed: (answer: T) => EntityEvent | undefined) => Promise<T>
  /** Whether a change is in progress. Data that is read now may be older than the change. */
  isChanging: () => boolean
  /** Resolves when the changes in progress have been saved or refused. */
  settled: () => Promise<unknown>
  emit: (event: EntityEvent) => void
  /** Returns a function that unsubscribes. */
  subscribe: (listener: Listener) => () => void
  /** Changes by other users, by other tabs of this user and by the server. */
  elsewhere: (variables: string) => Observable<EntityChangedInfo>
}

/** A change as the server announces it. */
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

export const isAbout = ({ objCode, objId }: EntityChangedInfo, id: unknown) =>
  [objCode, objId].some((changed) => String(changed) === String(id))

/** The object types under which the server announces records that have none of their own, or several. */
const announcedAs: Partial<Record<EntityType, readonly string[]>> = {
  contact: ['KUNDENANSPRECHPARTNER', 'LIEFERANTENANSPRECHPARTNER'],
  notification: ['UNREAD_NOTIFICATION', 'MENTION'],
  // The chronology contains a row for each record that is filed under a company or project.
  chronoFileItem: entities.chronoFileItem.fields.fileItem[1].flatMap((entity) => ObjectTypeByEntity[entity] ?? []),
  // Incoming invoices as their list loads them.
  reViewModel: ['RE_VIEW_MODEL', 'RECHNUNGSEINGAENGE'],
  sickness: ['KRANKHEIT'],
  vacation: ['URLAUB'],
}
export const objectTypesOf = (entity: EntityType): readonly string[] =>
  announcedAs[entity] ?? [ObjectTypeByEntity[entity] ?? []].flat()

/** Whether a change of one entity can concern records of the other. */
export const areSameRecords = (one: EntityType, other: EntityType) =>
  one === other || objectTypesOf(one).some((type) => objectTypesOf(other).includes(type))

/** How long after its answer the server may still announce a change, in ms. */
const ECHO = 3000
/** How long a subscription stays open after its last subscriber, in ms: the next screen often needs the same one. */
const LINGER = 1000

interface OwnChange {
  begun: number
  at: number
  types: readonly string[]
  /** The change types under which the server announces it. */
  changeTypes: readonly ChangeType[]
  /** Undefined when the record is unknown. */
  id?: string
  /** The subscriptions that have already received this change. Each receives it once. */
  heardBy: Set<string>
}

/** The object types whose updates a subscription reports. */
function updatesIn(subscription: string): readonly string[] {
  const { objectType, changeType } = JSON.parse(subscription)
  return !changeType || changeType.includes('ITEM_UPDATED') ? objectType : []
}

const changeTypesOf = (event: EntityEvent): readonly ChangeType[] => {
  if (event.type === 'delete') return ['ITEM_DELETED']
  return event.isNew ? ['ITEM_INSERTED'] : ['ITEM_INSERTED', 'ITEM_UPDATED']
}

/** Handles the changes in one tenant while a user works in it. */
export function createEntityEvents(client: ApolloClient, userCode: number | undefined): EntityEvents {
  const listeners = new Set<Listener>()
  const running = new Set<Promise<unknown>>()
  const subscriptions = new Map<string, Observable<EntityChangedInfo>>()
  /** The start time of each active subscription. */
  const standingSince = new Map<string, number>()
  let own: OwnChange[] = []

  const emit = (event: EntityEvent, begun = Date.now()) => {
    const at = Date.now()
    const types = objectTypesOf(event.entity)
    const ids = event.type === 'delete' ? event.ids : [event.data?.id]
    const change = { begun, at, types, changeTypes: changeTypesOf(event) }
    forgetRecords(
      client,
      (entity) => areSameRecords(entity, event.entity),
      (known) => ids.some((id) => id === undefined || String(id) === String(known)),
    )
    own = own.filter((change) => change.at > at - ECHO)
    for (const id of ids) own.push({ ...change, id: id === undefined ? id : String(id), heardBy: new Set() })
    for (const listener of [...listeners]) listener(event)
  }
  const isMine = ({ changedBy }: EntityChangedInfo) => String(changedBy) === String(userCode)
  /**
   * Whether an announcement repeats a change of this page. The server sends it once to each subscription that was
   * already active. Changes of the same user in another tab do not count. When in doubt the result is false, which only
   * causes an extra request.
   */
  const isOwn = (info: EntityChangedInfo, subscription: string) => {
    const { changeType, objType, objCode, objId } = info
    const found = own.find(
      ({ begun, at, types, changeTypes, id, heardBy }) =>
        isMine(info) &&
        at > Date.now() - ECHO &&
        begun >= standingSince.get(subscription)! &&
        !heardBy.has(subscription) &&
        types.includes(objType) &&
        changeTypes.includes(changeType) &&
        (id === undefined || id === String(objCode) || id === String(objId)),
    )
    found?.heardBy.add(subscription)
    return !!found
  }
  return {
    emit,
    change: async (work, changed) => {
      const begun = Date.now()
      running.add(work)
      try {
        const answer = await work
        const event = changed(answer)
        if (event) emit(event, begun)
        return answer
      } finally {
        running.delete(work)
      }
    },
    isChanging: () => running.size > 0,
    settled: () => Promise.allSettled(running),
    subscribe: (listener) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    elsewhere: (variables) => {
      const known = subscriptions.get(variables)
      if (known) return known
      const subscription = defer(() => {
        standingSince.set(variables, Date.now())
        return client.subscribe<{ entityChanged: EntityChangedInfo }>({
          query: ENTITY_CHANGED,
          variables: JSON.parse(variables),
          fetchPolicy: 'no-cache',
        })
      }).pipe(
        mergeMap(async ({ data }) => {
          const info = data?.entityChanged
          // The server often announces a change before it answers the request.
          if (info && isMine(info)) await Promise.allSettled(running)
          return info && !isOwn(info, variables) ? info : undefined
        }),
        filter((info) => !!info),
        tap((info) =>
          forgetRecords(
            client,
            (entity) => objectTypesOf(entity).includes(info.objType),
            (id) => isAbout(info, id),
          ),
        ),
        finalize(() => {
          standingSince.delete(variables)
          const heard = [...standingSince.keys()].flatMap(updatesIn)
          const unheard = updatesIn(variables).filter((type) => !heard.includes(type))
          forgetRecords(client, (entity) => objectTypesOf(entity).some((type) => unheard.includes(type)))
        }),
        share({ resetOnRefCountZero: () => timer(LINGER) }),
      )
      subscriptions.set(variables, subscription)
      return subscription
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
