import { type ApolloClient, gql } from '@apollo/client'
import { defer, filter, mergeMap, type Observable, repeat, retry, share, timer } from 'rxjs'
import { type EntityType, entities } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import type { ChangeType } from './enums.ts'
import type { AnyShape } from './request.ts'

/** What this page has changed itself. */
export type EntityEvent =
  /** Without data it is not said which records; `fields` is the selection that the data answers. */
  | { type: 'upsert'; entity: EntityType; data?: Record<string, unknown>; fields?: AnyShape; isNew?: boolean }
  | { type: 'delete'; entity: EntityType; ids: readonly (number | string)[] }

/** `begun` says when the change was sent, in ms: who has read the record since then may have read what was before it. */
export type Listener = (event: EntityEvent, begun: number) => void
export interface EntityEvents {
  /**
   * Everything that changes records goes through here, be it a mutation or a request to a REST path: it says what has
   * changed, so that whoever shows such records asks again.
   */
  change: <T>(work: Promise<T>, changed: (answer: T) => EntityEvent | undefined) => Promise<T>
  /** Whether something of that is still on its way: what is read now may be from before it. */
  isChanging: () => boolean
  emit: (event: EntityEvent) => void
  /** Answers the function that ends the subscription. */
  subscribe: (listener: Listener) => () => void
  /** What is changed elsewhere: by colleagues, by this user's other tabs, by the server itself. */
  elsewhere: (variables: string) => Observable<EntityChangedInfo>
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

export const isAbout = ({ objCode, objId }: EntityChangedInfo, id: unknown) =>
  [objCode, objId].some((changed) => String(changed) === String(id))

/** How the server announces records that have no object type of their own, or several. */
const announcedAs: Partial<Record<EntityType, readonly string[]>> = {
  contact: ['KUNDENANSPRECHPARTNER', 'LIEFERANTENANSPRECHPARTNER'],
  notification: ['UNREAD_NOTIFICATION', 'MENTION'],
  // A line for every record that belongs to somebody.
  chronoFileItem: entities.chronoFileItem.fields.fileItem[1].flatMap((entity) => ObjectTypeByEntity[entity] ?? []),
  // Incoming invoices as their list shows them.
  reViewModel: ['RE_VIEW_MODEL', 'RECHNUNGSEINGAENGE'],
  sickness: ['KRANKHEIT'],
  vacation: ['URLAUB'],
}
export const objectTypesOf = (entity: EntityType): readonly string[] =>
  announcedAs[entity] ?? [ObjectTypeByEntity[entity] ?? []].flat()

/** Milliseconds after which a subscription that the server ended is made anew. */
const RENEWAL = 10_000
/** Milliseconds in which the server announces a change after it has answered whoever made it. */
const ECHO = 3000
/** Milliseconds for which a subscription outlives its last listener: the next one is often about to come. */
const LINGER = 1000

interface OwnChange {
  begun: number
  at: number
  types: readonly string[]
  /** As what the server announces it. */
  changeTypes: readonly ChangeType[]
  /** Undefined when nobody knows which record it was. */
  id?: string
  /** The subscriptions that have been told of it, each once. */
  heardBy: Set<string>
}

const changeTypesOf = (event: EntityEvent): readonly ChangeType[] => {
  if (event.type === 'delete') return ['ITEM_DELETED']
  return event.isNew ? ['ITEM_INSERTED'] : ['ITEM_INSERTED', 'ITEM_UPDATED']
}

/** What is changed in one company, for as long as a user works in it. */
export function createEntityEvents(client: ApolloClient, userCode: number | undefined): EntityEvents {
  const listeners = new Set<Listener>()
  const running = new Set<Promise<unknown>>()
  const subscriptions = new Map<string, Observable<EntityChangedInfo>>()
  /** Since when each of them hears what is announced. */
  const standingSince = new Map<string, number>()
  let own: OwnChange[] = []

  const emit = (event: EntityEvent, begun = Date.now()) => {
    const at = Date.now()
    const types = objectTypesOf(event.entity)
    const ids = event.type === 'delete' ? event.ids : [event.data?.id]
    const change = { begun, at, types, changeTypes: changeTypesOf(event) }
    own = own.filter((change) => change.at > at - ECHO)
    for (const id of ids) own.push({ ...change, id: id === undefined ? id : String(id), heardBy: new Set() })
    for (const listener of [...listeners]) listener(event, begun)
  }
  const isMine = ({ changedBy }: EntityChangedInfo) => String(changedBy) === String(userCode)
  /**
   * The server announces what this page has changed, too, once to each subscription that stood by then; what the same
   * user changes elsewhere is news. In doubt it is news: then a list asks once too often.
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
        // The connection comes back by itself; a subscription that the server ended is made anew.
        repeat({ delay: RENEWAL }),
        retry({ delay: RENEWAL }),
        mergeMap(async ({ data }) => {
          const info = data?.entityChanged
          // The server often tells of a change before it has answered whoever made it.
          if (info && isMine(info)) await Promise.allSettled(running)
          return info && !isOwn(info, variables) ? info : undefined
        }),
        filter((info) => !!info),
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
