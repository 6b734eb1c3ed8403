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

/** The record to lock. */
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
  /** The server has not answered yet. */
  loading: boolean
  /** Another user or tab has locked the record. */
  locked: boolean
  user: LockHolder | null
}
interface LockActions {
  lock: (subject: LockSubject) => void
  unlock: (subject: LockSubject) => void
  /**
   * Waits until the server has answered. The user can type before that, but not save. If the server cannot be reached,
   * shows a message, unless `isQuiet`, and returns undefined. `lapses` counts how often the lock had expired before it
   * was renewed: a colleague may have changed the record each time.
   */
  known: (isQuiet?: boolean) => Promise<(Pick<LockState, 'locked' | 'user'> & { lapses?: number }) | undefined>
}
interface ObjectLock extends LockState, LockActions {
  /** Why the form is read-only for another reason than a lock. */
  lockReason?: string
}

const free: LockState = { loading: false, locked: false, user: null }
const unknown: LockState = { ...free, loading: true }
const nobody: ObjectLock = { ...free, lock: () => {}, unlock: () => {}, known: async () => free }
export const ObjectLockContext = createContext(nobody)
const LockActionsContext = createContext<LockActions>(nobody)
const IsLockedContext = createContext(false)

/** Provides a lock to its children in three contexts, so that each component is only redrawn when its part changes. */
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

/** Whether another user has locked the record. Fields use only this context. */
export const useIsLocked = () => use(IsLockedContext)
export const useLockActions = () => use(LockActionsContext)

/** Locks the record of the form below it and renews the lock while the form is open. */
export function ObjectLockProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const [state, setState] = useState(free)
  const hold = useRef<Hold>(null)

  const send = useCallback(
    async (mutation: typeof SET_LOCK, objectType: string, id: string): Promise<LockAnswer | undefined> => {
      const variables = { objectType, objectPrimaryKey: [id], application: lockApplicationId() }
      // A batch waits for a timer, which a hidden page may run only a minute later.
      const context = { background: true, batch: !document.hidden }
      const { data } = await change(
        client.mutate<{ setObjectLock?: LockAnswer }>({ mutation, variables, context }),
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
      const holder = holderInLists(objectType, ids)
      setState((known) => (holder ? { loading: true, locked: true, user: holder } : { ...known, loading: true }))
      hold.current = holdRecords(
        objectType,
        ids,
        (id) => afterRemoval(nameOf(objectType, id)).then(() => send(SET_LOCK, objectType, id)),
        setState,
      )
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
      // Wait for a renewal in progress, which would set the lock again.
      void Promise.resolve(stopped).then(() => {
        for (const id of ids) {
          const record = nameOf(objectType, id)
          // Another form may have been opened for the same record, for example from its preview.
          if (!isWantedHere(record))
            removals.set(
              record,
              send(REMOVE_LOCK, objectType, id).catch(() => {}),
            )
        }
      })
    },
    [send],
  )
  useEffect(
    () => () => {
      // The last save of a preview may still be waiting. Then it removes the lock itself.
      const held = hold.current
      setTimeout(() => void held?.stop(), LONGEST_SAVE)
    },
    [],
  )

  // The form becomes editable as soon as the other lock is removed.
  useEntityChanged({
    disabled: !state.locked,
    entity: 'objectLock',
    changeType: ['ITEM_DELETED'],
    onEntityChanged: () => hold.current?.renew(),
  })

  const complaint = useRef<number>(undefined)
  const known = useCallback(async (isQuiet = false) => {
    const answer = hold.current ? await hold.current.known() : free
    if (complaint.current) closeNotice(complaint.current)
    complaint.current = answer || isQuiet ? undefined : notify({ text: t('MASK.LOCK_UNKNOWN'), variant: 'error' })
    return answer
  }, [])
  const value = useMemo(() => ({ ...state, lock, unlock, known }), [state, lock, unlock, known])
  return <ObjectLockScope value={value}>{children}</ObjectLockScope>
}

type Hold = ReturnType<typeof holdRecords>

/** Locks records and renews the locks until it is stopped. */
function holdRecords(
  objectType: string,
  ids: readonly string[],
  take: (id: string) => Promise<LockAnswer | undefined>,
  onChange: (state: LockState) => void,
) {
  const records = ids.map((id) => nameOf(objectType, id))
  wantedHere.add(records)
  let state = unknown
  /** After this time without a renewal, another user may have taken the records. */
  let certainUntil = 0
  let lapses = -1
  let isStopped = false
  let next: ReturnType<typeof setTimeout> | undefined
  let hear = () => {}
  const heard = new Promise<void>((resolve) => {
    hear = resolve
  })

  const askOnce = async () => {
    const wasLocked = state.locked
    const answers = await Promise.allSettled(ids.map(take))
    const given = answers.flatMap((answer) => (answer.status === 'fulfilled' && answer.value ? [answer.value] : []))
    const held = given.find(({ lockResult }) => lockResult === 'OBJECT_HAS_LOCK')
    // Without an answer the last known state stays.
    if (held || given.length === ids.length) {
      state = same(state, { loading: false, locked: !!held, user: (held ?? given.at(-1))?.user ?? null })
      if (Date.now() > certainUntil) lapses += 1
      certainUntil = Date.now() + 2 * RENEWAL
      hear()
    }
    if (isStopped) return
    onChange(state)
    // The other lock may have been removed while the answer was on its way.
    renewIn(state === unknown || (state.locked && !wasLocked) ? RETRY : RENEWAL)
  }
  let latest: Promise<unknown> = Promise.resolve()
  const ask = () => {
    renewIn(RENEWAL)
    const asked = askOnce()
    latest = Promise.all([latest, asked])
    return asked
  }
  const renew = () => void ask()
  /**
   * In hidden pages, browsers run an interval, or timers that start each other, only once a minute, and the lock would
   * expire. A timer that starts with an answer is not slowed down.
   */
  const renewIn = (delay: number) => {
    clearTimeout(next)
    next = setTimeout(renew, delay)
  }
  const first = ask()
  // Browsers may still suspend hidden pages. When the user returns, they must see immediately whether the record is
  // still theirs.
  document.addEventListener('visibilitychange', renew)
  return {
    renew,
    known: async () => {
      // The first request may fail and a later one succeed.
      await Promise.race([first, heard])
      if (Date.now() > certainUntil && !isStopped) await ask()
      return Date.now() > certainUntil ? undefined : { ...state, lapses }
    },
    /** Resolves when no renewal is in progress. */
    stop: () => {
      isStopped = true
      wantedHere.delete(records)
      clearTimeout(next)
      document.removeEventListener('visibilitychange', renew)
      return latest
    },
  }
}

const nameOf = (objectType: string, id: string | number) => `${objectType} ${id}`

/** The records that the forms and previews of this page have locked or are about to lock. */
const wantedHere = new Set<readonly string[]>()
const isWantedHere = (record: string) => [...wantedHere].some((records) => records.includes(record))

/** The last removal of each record's lock. */
const removals = new Map<string, Promise<unknown>>()
/** Waits until a lock is removed, because the removal could overtake the next lock. */
const afterRemoval = (record: string) =>
  Promise.race([removals.get(record), new Promise((resolve) => setTimeout(resolve, RETRY))])

/** The records that this page has locked. */
const heldHere = new Set<string>()
/** Returns whether this is a change. */
function holdHere(record: string, isHeld: boolean) {
  if (!isHeld) return heldHere.delete(record)
  const { size } = heldHere
  return heldHere.add(record).size > size
}

/**
 * The lock of a record, with functions to set and remove it. With `dependencies`, the record is locked while the
 * component is mounted, and again when one of them changes.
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

interface ListedLock {
  objPrimaryKey: string | number
  application: string
  user: LockHolder
}
/**
 * The locks that the open lists show, by object type. A form that opens over such a list is read-only from the start;
 * otherwise the user would type until the server answers.
 */
const listedLocks = new Map<string, readonly ListedLock[]>()
const holderInLists = (objectType: string, ids: readonly string[]) =>
  listedLocks.get(objectType)?.find(({ objPrimaryKey }) => ids.includes(String(objPrimaryKey)))?.user

interface HeldRecord {
  entityId: string
  userId: number
  userDisplayName: string
}
const ObjectLocksContext = createContext<readonly HeldRecord[] | null>(null)

/** Loads the locks of one entity for lists. */
export function LockObjectProvider({ entity, children }: { entity: EntityType; children: ReactNode }) {
  const client = useApolloClient()
  const objectType = ObjectTypeByEntity[entity]
  const { data, error, refetch } = useQuery<{ getObjectLocks: ListedLock[] }>(GET_LOCKS, {
    variables: { objectTypes: [objectType] },
    skip: !objectType,
    // An identical request in progress may be older than the change.
    context: { background: true, queryDeduplication: false },
  })
  useAskAgain({ error, refetch })
  const locks = useMemo(() => (data?.getObjectLocks ?? []).filter(isForeign), [data])
  useEffect(() => {
    if (!objectType) return
    listedLocks.set(objectType, locks)
    return () => void listedLocks.delete(objectType)
  }, [objectType, locks])
  useEffect(() => {
    for (const { application, objPrimaryKey } of data?.getObjectLocks ?? []) {
      const record = nameOf(objectType!, objPrimaryKey)
      if (application !== lockApplicationId() || isWantedHere(record) || removals.has(record)) continue
      // The page was reloaded before it had removed this lock.
      const variables = { objectType, objectPrimaryKey: [objPrimaryKey], application }
      const removed = client.mutate({ mutation: REMOVE_LOCK, variables, context: { background: true } })
      removals.set(
        record,
        removed.catch(() => {}),
      )
    }
  }, [data, objectType, client])
  const isAnyHeld = locks.length > 0
  useEffect(() => {
    if (!isAnyHeld) return
    const timer = setInterval(() => void refetch().catch(() => {}), EXPIRY)
    return () => clearInterval(timer)
  }, [isAnyHeld, refetch])
  useEntityChangedRefetch({
    disabled: !objectType,
    entity: 'objectLock',
    changeType: ['ITEM_INSERTED', 'ITEM_DELETED'],
    objectLockEntity: entity,
    ignoreOwn: true,
    refetch: () => refetch(),
  })
  const value = useMemo(
    () =>
      locks.map(({ objPrimaryKey, user }) => ({
        entityId: String(objPrimaryKey),
        userId: user.id,
        userDisplayName: user.displayName,
      })),
    [locks],
  )
  return <ObjectLocksContext value={value}>{children}</ObjectLocksContext>
}

/** The locks of a list's records. With `optional`, nothing is locked when there is no provider. */
export function useObjectLocks(optional = false) {
  const locks = use(ObjectLocksContext)
  invariant(locks || optional, 'You need to use LockObjectProvider.')
  return useMemo(() => {
    const objectLocks = locks ?? []
    const isLocked = (entityId: number | string) => {
      const held = objectLocks.find((lock) => lock.entityId === String(entityId))
      return { locked: !!held, lockedBy: held ? { id: held.userId, displayName: held.userDisplayName } : null }
    }
    return { objectLocks, isLocked }
  }, [locks])
}

/** The time between two renewals of a lock, in ms. */
const RENEWAL = 10_000
/** After this time the server drops a lock, for example of a closed tab. It does not announce that. */
const EXPIRY = 30_000
/** In ms. */
const LONGEST_SAVE = 30_000
/** The delay before the next request while the state is not certain. */
const RETRY = 2000

/** Identifies this browser tab: two tabs lock each other out like two users. */
const lockApplicationId = () => `tarnwell 2.0 ${navigator.userAgent} ${tabId}`
/**
 * The user's own locks in this tab do not block them. The response may also still contain one that was just removed.
 */
const isForeign = ({ application }: { application: string }) => application !== lockApplicationId()

/**
 * A tab keeps its id when it is reloaded. A duplicated tab starts with a copy of the session storage and would get the
 * same id. So the id is stored only while the page unloads.
 */
const TAB_ID = 'nanoid'
const tabId = sessionStorage.getItem(TAB_ID) ?? shortId()
const takeTabId = () => sessionStorage.removeItem(TAB_ID)
takeTabId()
addEventListener('pageshow', takeTabId)
addEventListener('pagehide', () => sessionStorage.setItem(TAB_ID, tabId))

const objectTypeOf = ({ forcedObjectType, subEntityType }: LockSubject) =>
  forcedObjectType ?? ObjectTypeByEntity[subEntityType]

/** Returns the old object if nothing has changed, so that a renewal redraws nothing. */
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
