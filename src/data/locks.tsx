import { gql } from '@apollo/client'
import { useApolloClient, useQuery } from '@apollo/client/react'
import { createContext, type ReactNode, use, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { closeNotice, notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'
import { invariant } from '../lib/invariant.ts'
import { shortId } from '../lib/text.ts'
import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { useAskAgain, useEntityChanged, useEntityChangedRefetch, useEntityEventsContext } from './events.tsx'

/** The record that is being edited. */
export interface LockSubject {
  subEntityType: EntityType
  /** ["new"] for a record that does not exist yet. */
  subEntityIds: readonly string[]
  forcedObjectType?: string
}

interface LockHolder {
  id: number
  firstName: string
  lastName: string
  displayName: string
}

interface LockState {
  /** Nobody knows yet whether the record is free. */
  loading: boolean
  /** Somebody else holds it. */
  locked: boolean
  user: LockHolder | null
}
interface LockActions {
  lock: (subject: LockSubject) => void
  unlock: (subject: LockSubject) => void
  /**
   * Answers as soon as the server has said whose the record is. One may type before, but not save: when it cannot be
   * asked the user is told, and the answer is undefined.
   */
  known: () => Promise<Pick<LockState, 'locked' | 'user'> | undefined>
}
interface ObjectLock extends LockState, LockActions {
  /** Why a form is read-only for reasons of its own. */
  lockReason?: string
}

const free: LockState = { loading: false, locked: false, user: null }
const unknown: LockState = { ...free, loading: true }
const nobody: ObjectLock = { ...free, lock: () => {}, unlock: () => {}, known: async () => free }
export const ObjectLockContext = createContext(nobody)
const LockActionsContext = createContext<LockActions>(nobody)
const IsLockedContext = createContext(false)

/** Hands a lock on to all that stands below. Whoever asks for a part of it is drawn again only when that part changes. */
export function ObjectLockScope({ value, children }: { value: ObjectLock; children: ReactNode }) {
  const { lock, unlock, known } = value
  const actions = useMemo(() => ({ lock, unlock, known }), [lock, unlock, known])
  return (
    <ObjectLockContext value={value}>
      <LockActionsContext value={actions}>
        <IsLockedContext value={value.locked}>{children}</IsLockedContext>
      </LockActionsContext>
    </ObjectLockContext>
  )
}

/** Whether somebody else holds the record: all that the fields of a form want to know. */
export const useIsLocked = () => use(IsLockedContext)
export const useLockActions = () => use(LockActionsContext)

/** Holds the lock of one record for the form below it, and renews it for as long as the form is open. */
export function ObjectLockProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const [state, setState] = useState(free)
  const hold = useRef<Hold>(null)

  const send = useCallback(
    async (mutation: typeof SET_LOCK, objectType: string, id: string): Promise<LockAnswer | undefined> => {
      const variables = { objectType, objectPrimaryKey: [id], application: lockApplicationId() }
      const { data } = await change(
        client.mutate<{ setObjectLock?: LockAnswer }>({ mutation, variables, context: { background: true } }),
        ({ data }) => {
          const isHeld = !!data?.setObjectLock && data.setObjectLock.lockResult !== 'OBJECT_HAS_LOCK'
          if (!holdHere(nameOf(objectType, id), isHeld)) return undefined
          return isHeld
            ? { type: 'upsert', entity: 'objectLock', data: { id } }
            : { type: 'delete', entity: 'objectLock', ids: [id] }
        },
      )
      return data?.setObjectLock
    },
    [client, change],
  )

  const lock = useCallback(
    (subject: LockSubject) => {
      const objectType = objectTypeOf(subject)
      const ids = subject.subEntityIds
      if (ids[0] === 'new') return setState(free)
      void hold.current?.stop()
      hold.current = null
      if (!objectType || !ids.length) return
      setState((known) => ({ ...known, loading: true }))
      hold.current = holdRecords(objectType, ids, (id) => send(SET_LOCK, objectType, id), setState)
    },
    [send],
  )

  const unlock = useCallback(
    (subject: LockSubject) => {
      const objectType = objectTypeOf(subject)
      const ids = subject.subEntityIds.filter((id) => id && id !== 'undefined' && id !== 'new')
      if (!objectType || !ids.length) return
      const stopped = hold.current?.stop()
      hold.current = null
      setState((known) => same(known, { ...known, loading: false, locked: false }))
      // A renewal on its way would take the lock again behind our back.
      void Promise.resolve(stopped).then(() => {
        // A form may have been opened from the preview that lets go.
        const unwanted = ids.filter((id) => !isWantedHere(nameOf(objectType, id)))
        return Promise.allSettled(unwanted.map((id) => send(REMOVE_LOCK, objectType, id)))
      })
    },
    [send],
  )
  useEffect(() => () => void hold.current?.stop(), [])

  // Whoever waits for a record gets it as soon as it is free.
  useEntityChanged({
    disabled: !state.locked,
    entity: 'objectLock',
    changeType: ['ITEM_DELETED'],
    onEntityChanged: () => hold.current?.renew(),
  })

  const complaint = useRef<number>(undefined)
  const known = useCallback(async () => {
    const answer = hold.current ? await hold.current.known() : free
    if (complaint.current) closeNotice(complaint.current)
    complaint.current = answer ? undefined : notify({ text: t('MASK.LOCK_UNKNOWN'), variant: 'error' })
    return answer
  }, [])
  const value = useMemo(() => ({ ...state, lock, unlock, known }), [state, lock, unlock, known])
  return <ObjectLockScope value={value}>{children}</ObjectLockScope>
}

type Hold = ReturnType<typeof holdRecords>

/** Takes records and keeps them until it is stopped. */
function holdRecords(
  objectType: string,
  ids: readonly string[],
  take: (id: string) => Promise<LockAnswer | undefined>,
  onChange: (state: LockState) => void,
) {
  const records = ids.map((id) => nameOf(objectType, id))
  wantedHere.add(records)
  let state = unknown
  /** Without a renewal somebody else may have taken the records by then. */
  let certainUntil = 0
  let isStopped = false
  let retry: ReturnType<typeof setTimeout> | undefined
  let hear = () => {}
  const heard = new Promise<void>((resolve) => {
    hear = resolve
  })

  const askOnce = async () => {
    const answers = await Promise.allSettled(ids.map(take))
    const given = answers.flatMap((answer) => (answer.status === 'fulfilled' && answer.value ? [answer.value] : []))
    const held = given.find(({ lockResult }) => lockResult === 'OBJECT_HAS_LOCK')
    // Without an answer nobody knows better: a record that was held stays held.
    if (held || given.length === ids.length) {
      state = same(state, { loading: false, locked: !!held, user: (held ?? given.at(-1))?.user ?? null })
      certainUntil = Date.now() + 2 * RENEWAL
      hear()
    }
    if (isStopped) return
    onChange(state)
    clearTimeout(retry)
    if (state === unknown) retry = setTimeout(renew, RETRY)
  }
  let latest: Promise<unknown> = Promise.resolve()
  const ask = () => {
    const asked = askOnce()
    latest = Promise.all([latest, asked])
    return asked
  }
  const renew = () => void ask()
  const first = ask()
  const timer = setInterval(renew, RENEWAL)
  // Browsers slow the timers of hidden pages down: who comes back must know at once whether the record is still his.
  document.addEventListener('visibilitychange', renew)
  return {
    renew,
    known: async () => {
      // The first question may get lost, and a later one be answered.
      await Promise.race([first, heard])
      if (Date.now() > certainUntil && !isStopped) await ask()
      return Date.now() > certainUntil ? undefined : state
    },
    /** Answers when no renewal is on its way any more. */
    stop: () => {
      isStopped = true
      wantedHere.delete(records)
      clearInterval(timer)
      clearTimeout(retry)
      document.removeEventListener('visibilitychange', renew)
      return latest
    },
  }
}

const nameOf = (objectType: string, id: string | number) => `${objectType} ${id}`

/** What each form and preview of this page holds or is about to. */
const wantedHere = new Set<readonly string[]>()
const isWantedHere = (record: string) => [...wantedHere].some((records) => records.includes(record))

/** The records that this page holds itself. */
const heldHere = new Set<string>()
/** Answers whether that is new. */
function holdHere(record: string, isHeld: boolean) {
  if (!isHeld) return heldHere.delete(record)
  const { size } = heldHere
  return heldHere.add(record).size > size
}

/**
 * Whether somebody else holds a record, and how to take and release it. With a list of dependencies the record is
 * taken for as long as the component is there, and again when one of them changes.
 */
export function useObjectLock(subject?: LockSubject, dependencies?: readonly unknown[]) {
  const { lock: take, unlock: release, ...state } = use(ObjectLockContext)
  const key = JSON.stringify(subject)
  const { lock, unlock } = useMemo(() => {
    const stable = key === undefined ? undefined : (JSON.parse(key) as LockSubject)
    return { lock: () => stable && take(stable), unlock: () => stable && release(stable) }
  }, [key, take, release])

  const wanted = dependencies && JSON.stringify(dependencies)
  useEffect(() => {
    if (wanted === undefined) return
    lock()
    return unlock
  }, [wanted, lock, unlock])
  return { ...state, lock, unlock }
}

interface ObjectLocks {
  objectLocks: { entityId: string; userId: number; userDisplayName: string }[]
  loading: boolean
}
const ObjectLocksContext = createContext<ObjectLocks | null>(null)

/** Knows who holds which records of one entity, for the lists that show them. */
export function LockObjectProvider({ entity, children }: { entity: EntityType; children: ReactNode }) {
  const objectType = ObjectTypeByEntity[entity]
  const { data, loading, error, refetch } = useQuery<{
    getObjectLocks: { objPrimaryKey: string | number; application: string; user: LockHolder }[]
  }>(GET_LOCKS, {
    variables: { objectTypes: [objectType] },
    skip: !objectType,
    // An equal request on its way may be from before a change.
    context: { background: true, queryDeduplication: false },
  })
  useAskAgain({ error, refetch })
  useEntityChangedRefetch({
    disabled: !objectType,
    entity: 'objectLock',
    changeType: ['ITEM_INSERTED', 'ITEM_DELETED'],
    objectLockEntity: entity,
    ignoreOwn: true,
    refetch: () => refetch(),
  })
  const value = useMemo(
    () => ({
      loading,
      objectLocks: (data?.getObjectLocks ?? [])
        // Nobody is kept out by what he holds himself; an answer may also be from before he let go.
        .filter(({ application }) => application !== lockApplicationId())
        .map(({ objPrimaryKey, user }) => ({
          entityId: String(objPrimaryKey),
          userId: user.id,
          userDisplayName: user.displayName,
        })),
    }),
    [data, loading],
  )
  return <ObjectLocksContext value={value}>{children}</ObjectLocksContext>
}

/** Who holds the records of a list. Without a provider around it, `optional` says that nothing is held. */
export function useObjectLocks(optional = false) {
  const locks = use(ObjectLocksContext)
  invariant(locks || optional, 'You need to use LockObjectProvider.')
  return useMemo(() => {
    const { objectLocks, loading } = locks ?? { objectLocks: [], loading: false }
    const isLocked = (entityId: number | string) => {
      const held = objectLocks.find((lock) => lock.entityId === String(entityId))
      return { locked: !!held, lockedBy: held ? { id: held.userId, displayName: held.userDisplayName } : null }
    }
    return { objectLocks, loading, isLocked }
  }, [locks])
}

/** The server lets a lock fall that is not renewed. */
const RENEWAL = 10_000
/** Before it is asked again whose a record is, as long as nobody knows. */
const RETRY = 2000

/** Names this browser tab: two tabs lock one another out like two people. */
const lockApplicationId = () => `tarnwell 2.0 ${navigator.userAgent} ${tabId}`

/**
 * A tab keeps its name when it is loaded again. A duplicated one begins with a copy of the session storage, so the name
 * stands there only from one page to the next.
 */
const TAB_ID = 'nanoid'
const tabId = sessionStorage.getItem(TAB_ID) ?? shortId()
const takeTabId = () => sessionStorage.removeItem(TAB_ID)
takeTabId()
addEventListener('pageshow', takeTabId)
addEventListener('pagehide', () => sessionStorage.setItem(TAB_ID, tabId))

const objectTypeOf = ({ forcedObjectType, subEntityType }: LockSubject) =>
  forcedObjectType ?? ObjectTypeByEntity[subEntityType]

/** Keeps the object of an unchanged state, so that a renewal draws nothing again. */
const same = (known: LockState, next: LockState) => (JSON.stringify(known) === JSON.stringify(next) ? known : next)

interface LockAnswer {
  lockResult: 'OBJECT_HAS_LOCK' | 'SET_LOCK_OK' | 'OBJECT_HAS_UPD_LOCK' | 'MULTI_RESULT'
  user: LockHolder | null
}
const SET_LOCK = gql`
  mutation SetObjectLock($objectType: ObjectType!, $objectPrimaryKey: [PrimaryKey]!, $application: String) {
    setObjectLock(objectType: $objectType, objectPrimaryKey: $objectPrimaryKey, application: $application) {
      lockResult
      application
      ownerCode
      user: benutzer { id: code firstName: vorname lastName: nachname displayName: anzeigename }
    }
  }
`
const REMOVE_LOCK = gql`
  mutation RemoveObjectLock($objectType: ObjectType!, $objectPrimaryKey: [PrimaryKey]!, $application: String!) {
    removeObjectLock(objectType: $objectType, objectPrimaryKey: $objectPrimaryKey, application: $application)
  }
`
const GET_LOCKS = gql`
  query getObjectLocks($objectTypes: [ObjectType]!) {
    getObjectLocks(objectTypes: $objectTypes) {
      objPrimaryKey
      application
      user: benutzer { id: code displayName: anzeigename }
    }
  }
`
