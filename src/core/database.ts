import { type DBSchema, type IDBPDatabase, openDB, unwrap } from 'idb'
import { createContext } from 'react'
import { filter, type Observable, Subject, startWith, switchMap } from 'rxjs'
import { isEqual } from '../lib/equal.ts'
import { useRequired } from '../lib/useRequired.ts'

/** A tenant as the sign-in returns it. All its fields are stored. */
interface SessionTenant {
  code: number
  name: string
  /** The tenant's country. */
  staat: string
}

/** The signed-in user. The German names are the server's. */
export interface SessionUser {
  benutzerCode: number
  /** One character for each right; see `hasUserRight`. */
  benutzerRechte: string
  token: string
  refreshToken: string
  /** The origin of the server, without a path. */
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
  /** The earliest start of the working time, in minutes after midnight. */
  kommtGehtMinimaleStartZeit?: number | null
  mfaMode?: 'TOKEN' | 'MAIL'
  /** The supplier record that represents the user in travel expenses. */
  supplierCode: number
  vacationApproverId?: number
  vacationApprover?: {
    id: number
    firstName: string
    lastName: string
    shortName: string
    displayName: string
  } | null
  /** The typo is the server's. */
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

/** Compares the server, too: user ids are unique only within one company. */
export const isSameUser = (one: Identity | null | undefined, other: Identity | null | undefined) =>
  !!one && !!other && one.benutzerCode === other.benutzerCode && one.baseUrl === other.baseUrl

/** Documents that exist once per browser. */
export interface LocalDocuments {
  /** The signed-in user. Every tab follows this document, so signing in or out in one tab applies to all. */
  usermeta: {
    user?: SessionUser | null
    timeTrackerOn?: string | false
    /** The last user has signed out. */
    hasSignedOut?: boolean
    /** The server has ended the session. The user has not signed out. */
    isRefused?: boolean
    /** The user of that session. A tab with unsaved text keeps their page until they sign in again. */
    endedUser?: Identity & Pick<SessionUser, 'email'>
    /** The server may have renewed the session, but its answer was lost. */
    isAccident?: boolean
    /** The refresh token of a renewal that the server has not answered yet. */
    sentRefreshToken?: string
  }
  /** Identifies the tab that renews the tokens. Only used on plain http, where browsers offer no locks. */
  renewal: { turn?: string }
}

export interface SettingDocument {
  name: string
  settingType: 'PERSONAL' | 'GLOBAL'
  /** JSON text. Options written by other programs may be plain words. */
  value: string
  /** Changed in this browser and not yet confirmed by the server. */
  isUnsent?: boolean
  /** Of an unsent list: the value on which the change is based, as JSON text. */
  base?: string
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

/** The collections of each tenant, with the key fields of their documents. */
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
  // The schema never changes, because a tenant's collection is only a key prefix. So no tab has to close for an
  // upgrade.
  documents: { key: [collection: string, id: string]; value: object }
  checkpoints: { key: string; value: object }
}

/** The name of what has changed. */
type Change = `${'local' | 'collection' | 'checkpoint'} ${string}`

export type LocalDatabase = Awaited<ReturnType<typeof openDatabase>>

/** Opens the database that all tabs of the browser share. Each write is one transaction and then notifies every tab. */
export async function openDatabase(name = 'tarnwellv2') {
  const db = await openDB<Schema>(name, 1, {
    upgrade(fresh) {
      for (const store of ['local', 'documents', 'checkpoints'] as const) fresh.createObjectStore(store)
    },
  })
  endWithPage(unwrap(db))
  const otherTabs = new BroadcastChannel(name)
  const changes = new Subject<Change>()
  otherTabs.onmessage = ({ data }: MessageEvent<Change>) => changes.next(data)
  const announce = (change: Change) => {
    changes.next(change)
    otherTabs.postMessage(change)
  }
  /** Emits the result of `read` now and after every change of `topic` in any tab. */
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
    /** Emits the local document now and after every change. */
    local$: <I extends Id>(id: I) => follow(`local ${id}`, () => getLocal(id)),
    /**
     * Reads and writes a local document in one transaction, so other tabs cannot write in between. Writes nothing if
     * `modify` returns undefined.
     */
    async modifyLocal<I extends Id>(
      id: I,
      modify: (document: LocalDocuments[I] | undefined) => LocalDocuments[I] | undefined,
    ): Promise<void> {
      const transaction = db.transaction('local', 'readwrite')
      const next = modify((await transaction.store.get(id)) as LocalDocuments[I] | undefined)
      if (next) {
        void transaction.store.put(next, id)
        // Commits immediately because the page may be closing.
        transaction.commit()
      }
      await transaction.done
      if (next) announce(`local ${id}`)
    },

    /** Always returns the same object for the same tenant and name. */
    tenantCollection<N extends keyof TenantCollections>(tenant: number, collection: N) {
      const key = tenantCollectionName(tenant, collection)
      let found = collections.get(key) as Collection<TenantCollections[N]> | undefined
      if (!found) {
        found = createCollection(db, key, primaryKeys[collection], announce, follow)
        collections.set(key, found as Collection<object>)
      }
      return found
    },
    /** Signs out in every tab and deletes all data of the user. */
    async clear(usermeta: LocalDocuments['usermeta']): Promise<void> {
      const transaction = db.transaction(['local', 'documents', 'checkpoints'], 'readwrite')
      void transaction.objectStore('documents').clear()
      void transaction.objectStore('checkpoints').clear()
      void transaction.objectStore('local').put(usermeta, 'usermeta')
      await transaction.done
      // The collections are not notified: a page with unsaved changes keeps its settings and layouts.
      announce('local usermeta')
    },

    /** Closes the connection, as closing the tab does. */
    close() {
      otherTabs.close()
      db.close()
    },
  }
}

/**
 * Ends unfinished transactions when the user leaves the page. Safari keeps the page as it was, and they would block the
 * database for every later page. If the user returns, the page loads anew, as it does without being kept.
 */
function endWithPage(db: IDBDatabase) {
  const running = new Set<IDBTransaction>()
  const begin = db.transaction.bind(db)
  db.transaction = (...options) => {
    const transaction = begin(...options)
    running.add(transaction)
    for (const end of ['complete', 'abort']) transaction.addEventListener(end, () => running.delete(transaction))
    return transaction
  }
  // Tests have no page.
  globalThis.window?.addEventListener('pagehide', ({ persisted }) => {
    if (!persisted) return
    let isCut = false
    for (const transaction of running)
      try {
        transaction.abort()
        isCut = true
      } catch {
        // It has no more requests and ends by itself.
      }
    if (isCut) window.addEventListener('pageshow', () => location.reload(), { once: true })
  })
}

export interface Collection<T extends object> {
  find(): Promise<T[]>
  /** Emits the documents now and after every change in any tab. */
  find$: Observable<T[]>
  /** Adds or replaces documents. */
  upsert(documents: T[]): Promise<void>
  /** Replaces or removes a document, unless it has changed in the meantime. */
  replace(old: T, next: T | undefined): Promise<void>

  /** The position of the replication; undefined until the first pull has succeeded. */
  getCheckpoint(): Promise<object | undefined>
  checkpoint$: Observable<object | undefined>
  /**
   * Stores rows from the server, unless the user of the request has signed out in the meantime. Keeps local changes
   * that the server has not confirmed yet.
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
      // Commits immediately because the page may be closing.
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

/**
 * Creates the document before the first screen, so that a signed-out user is an empty document and not a missing one.
 */
export const ensureUserMetaDoc = (db: LocalDatabase) =>
  db.modifyLocal('usermeta', (document) => (document ? undefined : {}))

/** Signs out. If the data cannot be deleted, at least the user is removed. */
export async function cleanupDatabase(db: LocalDatabase, usermeta: LocalDocuments['usermeta']): Promise<void> {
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
