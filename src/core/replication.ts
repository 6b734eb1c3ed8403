import { defer, merge, type Observable, race, repeat, retry, timer } from 'rxjs'
import type { LocalDatabase, TenantCollections } from './database.ts'
import { HttpClient, HttpError } from './http.ts'
import { SETTINGS_KEY_PREFIX } from './settings/descriptor.ts'
import { inOneTab } from './tabs.ts'
import { refreshTokenOf } from './tokenRefresh.ts'

const RESYNC_TIME = 120_000
const RETRY_TIME = 5_000

/** Keeps the tenant's settings, layouts and JSON schemas in sync with the server. One tab does it for all. */
export const replicateTenant = (db: LocalDatabase, tenant: number): Observable<void> =>
  inOneTab(`replication of tenant ${tenant}`, (joined) => {
    const replicate = <N extends keyof TenantCollections, C extends object>(replication: Replication<N, C>) => {
      const renewal: Renewal = {}
      return defer(() => pull(db, tenant, replication, renewal)).pipe(
        retry({ delay: RETRY_TIME }),
        // Also pulls when another tab opens: the user expects recent changes there.
        repeat({ delay: () => race(timer(RESYNC_TIME), joined) }),
      )
    }
    return merge(replicate(settings), replicate(layouts), replicate(schemas))
  })

interface Renewal {
  /** The new token after a refusal, until the server has accepted it. */
  token?: string
}

/** Fetches the rows that have changed since the last pull. */
async function pull<N extends keyof TenantCollections, C extends object>(
  db: LocalDatabase,
  tenant: number,
  { collection: name, query, variables, accepts = () => true, checkpointOf }: Replication<N, C>,
  renewal: Renewal,
) {
  const { user } = (await db.getLocal('usermeta')) ?? {}
  if (!user) return
  const collection = db.tenantCollection(tenant, name)
  const checkpoint = ((await collection.getCheckpoint()) ?? {}) as Partial<C>
  const client = new HttpClient({}, undefined, async (refused) => {
    // The server has refused the renewed token, too. Another one would not help.
    if (refused === renewal.token) return undefined
    renewal.token = await refreshTokenOf(user, db, refused)
    return renewal.token
  })
  try {
    const { data: answer } = await client.post({
      url: `${user.baseUrl}/graphql`,
      headers: {
        authorization: `bearer ${user.token}`,
        'x-tarnwell-mandant': String(tenant),
        'x-tarnwell-apiurl': user.baseUrl,
      },
      contentType: 'application/json',
      body: { query, variables: variables(checkpoint) },
    })
    renewal.token = undefined
    const [received] = Object.values(answer.data ?? {})
    if (answer.errors || !Array.isArray(received)) throw new Error('The server gave no rows.', { cause: answer.errors })
    const rows = received.filter((row) => accepts(row, tenant))
    await collection.storePulled(rows, rows.length ? checkpointOf(rows) : checkpoint, user)
  } catch (error) {
    // Being offline and an expired token are normal and resolve themselves.
    const isOffline = error instanceof TypeError
    const isExpired = error instanceof HttpError && error.status === 401
    console[isOffline || isExpired ? 'debug' : 'error']('Replication error.', error)
    throw error
  }
}

interface Replication<N extends keyof TenantCollections, C extends object> {
  collection: N
  query: string
  variables: (checkpoint: Partial<C>) => object
  /** Selects the rows of the server that belong to this tenant. */
  accepts?: (row: TenantCollections[N], tenant: number) => boolean
  /** Returns the position at which the next pull continues. Receives at least one row. */
  checkpointOf: (rows: TenantCollections[N][]) => C
}

const settings: Replication<'setting', { syncDate?: string }> = {
  collection: 'setting',
  query: `query ReplicateSettings($filterPrefix: String, $syncDate: DateTime) {
    getSettings(filterPrefix: $filterPrefix, syncDate: $syncDate) { name value settingType updateTime insertTime }
  }`,
  variables: ({ syncDate }) => ({ filterPrefix: SETTINGS_KEY_PREFIX, syncDate }),
  // The server sorts settings with the newest first, but layouts and schemas with the newest last.
  checkpointOf: (rows) => ({ syncDate: rows[0]?.updateTime }),
}

const layouts: Replication<'layout', { id?: string; updatedAt?: string }> = {
  collection: 'layout',
  query: `query ReplicateLayouts($since: DateTime, $lastId: Guid) {
    getLayouts(since: $since, lastId: $lastId) {
      id layoutType name defaultLayout definition insertTime updateTime tenant: mandantenCode
    }
  }`,
  variables: ({ id, updatedAt }) => ({ since: updatedAt, lastId: id }),
  checkpointOf: (rows) => ({ id: rows.at(-1)?.id, updatedAt: rows.at(-1)?.updateTime }),
}

const schemas: Replication<'jsonschema', { updatedAt?: string }> = {
  collection: 'jsonschema',
  query: `query ReplicateSchemas($since: DateTime) {
    getSchema(since: $since) { objectType entityName updateTime jsonSchema tenantId: mandantenCode databaseType }
  }`,
  variables: ({ updatedAt }) => ({ since: updatedAt }),
  accepts: ({ objectType, tenantId }, tenant) => objectType !== null && tenantId === tenant,
  checkpointOf: (rows) => ({ updatedAt: rows.at(-1)?.updateTime }),
}
