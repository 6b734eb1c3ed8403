import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { createContext } from 'react'
import { filter, type Observable, Subject, startWith, switchMap } from 'rxjs'
import { isEqual } from '../lib/equal.ts'
import { useRequired } from '../lib/useRequired.ts'

/** A tenant as the server sends it with the sign-in; stored with all its fields. */
interface SessionTenant {
  code: number
  name: string
  /** The tenant's country. */
  staat: string
}

/** The signed-in user. The server names the German fields. */
export interface SessionUser {
  benutzerCode: number
  /** One character a right; see `hasUserRight`. */
  benutzerRechte: string
  token: string
  refreshToken: string
  /** Origin of the server, without a path. */
  baseUrl: string
  mandanten: SessionTenant[]
  roles: { id: number; name: string }[]
  firstName: string
  lastName: string
  shortName: string
  displayName: string
  salutation: string
  phone: string
  email: string
  departmentName: string
  isMaster: boolean
  kundennummer: number | string
  senderMailaddresses: unknown
  /** Earliest start of working time, in minutes after midnight. */
  kommtGehtMinimaleStartZeit?: number | null
  mfaMode?: 'TOKEN' | 'MAIL'
  /** The supplier that stands for the user in travel expenses. */
  supplierCode: number
  vacationApproverId?: number
  vacationApprover?: {
    id: number
    firstName: string
    lastName: string
    shortName: string
    displayName: string
  } | null
  /** Spelled as the server spells it. */
  vactationEntitlement?: {
    id: number
    jahr: number
    anspruch: number
    userId: number
    bisJetzt: number
    vorjahr: number
  }[]
}

export type Identity = Pick<SessionUser, 'benutzerCode' | 'baseUrl'>

/** Every company numbers its users from one on. */
export const isSameUser = (one: Identity | null | undefined, other: Identity | null | undefined) =>
  !!one && !!other && one.benutzerCode === other.benutzerCode && one.baseUrl === other.baseUrl

/** One of each for the whole browser. */
export interface LocalDocuments {
  /**
   * Who is signed in; every tab follows it, so signing in or out in one tab reaches all.
   * `isRefused` says that nobody signed out: the server has ended the session; `isAccident`, that it had perhaps renewed
   * the session, and only its answer got lost.
   */
  usermeta: {
    user?: SessionUser | null
    timeTrackerOn?: string | false
    isRefused?: boolean
    isAccident?: boolean
  }
}

export interface SettingDocument {
  name: string
  settingType: 'PERSONAL' | 'GLOBAL'
  /** JSON text; options written by other programs may be bare words. */
  value: string
  /** Changed here, and the server has not answered yet. */
  isUnsent?: boolean
  insertTime?: string
  updateTime?: string
}

export interface LayoutDocument {
  id: string
  tenant: number
  layoutType: 'LIEFERANT' | 'KUNDE' | 'PROJEKT' | 'PERSONAL' | 'NOTYPE'
  name: string
  defaultLayout: boolean
  /** JSON text. */
  definition: string
  insertTime: string
  updateTime: string
}

export interface JsonSchemaDocument {
  objectType: string
  entityName: string
  updateTime: string
  /** JSON text. */
  jsonSchema: string
  tenantId: number
  databaseType: string
}

/** The collections that every tenant has, and what tells their documents apart. */
export interface TenantCollections {
  layout: LayoutDocument
  jsonschema: JsonSchemaDocument
  setting: SettingDocument
}
const primaryKeys: { [N in keyof TenantCollections]: (document: TenantCollections[N]) => string } = {
  layout: ({ id }) => id,
  jsonschema: ({ objectType }) => objectType,
  setting: ({ name, settingType }) => `${name}|${settingType}`,
}

const tenantCollectionName = (tenant: number, collection: keyof TenantCollections) => `tc${tenant}_${collection}`

interface Schema extends DBSchema {
  local: { key: string; value: object }
  // One fixed shape: a tenant's collection is a key prefix, so no tab ever waits for another to allow an upgrade.
  documents: { key: [collection: string, id: string]; value: object }
  checkpoints: { key: string; value: object }
}

/** Names what changed. */
type Change = `${'local' | 'collection' | 'checkpoint'} ${string}`

export type LocalDatabase = Awaited<ReturnType<typeof openDatabase>>

/** The database that all tabs of the browser share. A write is one transaction; afterwards every tab hears of it. */
export async function openDatabase(name = 'tarnwellv2') {
  const db = await openDB<Schema>(name, 1, {
    upgrade(fresh) {
      for (const store of ['local', 'documents', 'checkpoints'] as const) fresh.createObjectStore(store)
    },
  })
  const otherTabs = new BroadcastChannel(name)
  const changes = new Subject<Change>()
  otherTabs.onmessage = ({ data }: MessageEvent<Change>) => changes.next(data)
  const announce = (change: Change) => {
    changes.next(change)
    otherTabs.postMessage(change)
  }
  /** What `read` gives now and after every change of `topic`, made in whichever tab. */
  const follow = <T>(topic: Change, read: () => Promise<T>): Observable<T> =>
    changes.pipe(
      filter((change) => change === topic),
      startWith(topic),
      switchMap(read),
    )

  type Id = keyof LocalDocuments
  const getLocal = <I extends Id>(id: I) => db.get('local', id) as Promise<LocalDocuments[I] | undefined>
  const collections = new Map<string, Collection<object>>()

  return {
    getLocal,
    /** The local document now and after every change. */
    local$: <I extends Id>(id: I) => follow(`local ${id}`, () => getLocal(id)),
    /** One atomic read and write: no other tab's write can come between. Without a result nothing is written. */
    async modifyLocal<I extends Id>(
      id: I,
      modify: (document: LocalDocuments[I] | undefined) => LocalDocuments[I] | undefined,
    ): Promise<void> {
      const transaction = db.transaction('local', 'readwrite')
      const next = modify((await transaction.store.get(id)) as LocalDocuments[I] | undefined)
      if (next) await transaction.store.put(next, id)
      await transaction.done
      if (next) announce(`local ${id}`)
    },

    /** The same object for the same tenant and name, always. */
    tenantCollection<N extends keyof TenantCollections>(tenant: number, collection: N) {
      const key = tenantCollectionName(tenant, collection)
      let found = collections.get(key) as Collection<TenantCollections[N]> | undefined
      if (!found) {
        found = createCollection(db, key, primaryKeys[collection], announce, follow)
        collections.set(key, found as Collection<object>)
      }
      return found
    },
    /** Signs everybody out: nothing of the user stays, and every tab hears of it. */
    async clear(usermeta: LocalDocuments['usermeta'] = {}): Promise<void> {
      const transaction = db.transaction(['local', 'documents', 'checkpoints'], 'readwrite')
      void transaction.objectStore('documents').clear()
      void transaction.objectStore('checkpoints').clear()
      void transaction.objectStore('local').put(usermeta, 'usermeta')
      await transaction.done
      // The collections are not told: a page that still holds unsaved words keeps what it knows.
      announce('local usermeta')
    },

    /** What the browser does when the tab closes. */
    close() {
      otherTabs.close()
      db.close()
    },
  }
}

export interface Collection<T extends object> {
  find(): Promise<T[]>
  /** The documents now and after every change, made in whichever tab. */
  find$: Observable<T[]>
  /** Adds or replaces documents. */
  upsert(documents: T[]): Promise<void>
  /** Puts a document, or nothing, in the place of one that has not changed since. */
  replace(old: T, next: T | undefined): Promise<void>

  /** How far the replication has come; undefined until the first pull has succeeded. */
  getCheckpoint(): Promise<object | undefined>
  checkpoint$: Observable<object | undefined>
  /**
   * Stores an answer of the server, unless the user for whom it was fetched has signed out meanwhile. What was changed
   * here and is still on its way to the server stays as it is.
   */
  storePulled(documents: T[], checkpoint: object, user: Identity): Promise<void>
}

function createCollection<T extends object>(
  db: IDBPDatabase<Schema>,
  name: string,
  primaryKey: (document: T) => string,
  announce: (change: Change) => void,
  follow: <R>(topic: Change, read: () => Promise<R>) => Observable<R>,
): Collection<T> {
  const getCheckpoint = () => db.get('checkpoints', name)
  const allDocuments = IDBKeyRange.bound([name], [name, []])
  const find = () => db.getAll('documents', allDocuments) as Promise<T[]>
  return {
    find,
    find$: follow(`collection ${name}`, find),
    async upsert(documents) {
      const transaction = db.transaction('documents', 'readwrite')
      for (const document of documents) void transaction.store.put(document, [name, primaryKey(document)])
      // Now, because the page may be on its way out.
      transaction.commit()
      await transaction.done
      announce(`collection ${name}`)
    },
    async replace(old, next) {
      const transaction = db.transaction('documents', 'readwrite')
      const stored = await transaction.store.get([name, primaryKey(old)])
      const key = [name, primaryKey(old)] as [string, string]
      if (isEqual(stored, old)) void (next ? transaction.store.put(next, key) : transaction.store.delete(key))
      await transaction.done
    },

    getCheckpoint,
    checkpoint$: follow(`checkpoint ${name}`, getCheckpoint),
    async storePulled(documents, checkpoint, pulledFor) {
      const transaction = db.transaction(['local', 'documents', 'checkpoints'], 'readwrite')
      const { user } = ((await transaction.objectStore('local').get('usermeta')) ?? {}) as LocalDocuments['usermeta']
      if (!isSameUser(user, pulledFor)) return
      const store = transaction.objectStore('documents')
      const here = documents.length ? ((await store.getAll(allDocuments)) as (T & { isUnsent?: boolean })[]) : []
      const unsent = new Set(here.filter(({ isUnsent }) => isUnsent).map(primaryKey))
      for (const document of documents)
        if (!unsent.has(primaryKey(document))) void store.put(document, [name, primaryKey(document)])
      void transaction.objectStore('checkpoints').put(checkpoint, name)
      await transaction.done
      if (documents.length) announce(`collection ${name}`)
      announce(`checkpoint ${name}`)
    },
  }
}

/** Run before the first screen, so that a signed-out user is an empty document and not a missing one. */
export const ensureUserMetaDoc = (db: LocalDatabase) =>
  db.modifyLocal('usermeta', (document) => (document ? undefined : {}))

/** The sign-out. Whatever goes wrong with the collections, nobody is signed in afterwards. */
export async function cleanupDatabase(db: LocalDatabase, usermeta: LocalDocuments['usermeta'] = {}): Promise<void> {
  try {
    await db.clear(usermeta)
  } catch (error) {
    console.error('The local data could not be removed.', error)
    await db.modifyLocal('usermeta', () => usermeta)
  }
}

const DatabaseContext = createContext<LocalDatabase | undefined>(undefined)
export const DatabaseProvider = DatabaseContext.Provider

export const useDatabase = () => useRequired(DatabaseContext, 'useDatabase must be used within a <DatabaseProvider>')
