import { cleanupDatabase, type Identity, isSameUser, type LocalDatabase, type SessionUser } from './database.ts'
import { HttpError, httpClient } from './http.ts'
import { exclusively } from './tabs.ts'

/** Identifies this program to the server when the user signs in and when tokens are renewed. */
export const AppIdentifier = { tarnwell20: 'tarnwell2.0' } as const

/**
 * Returns a valid token, or undefined when there is none. A new one reaches every tab with the signed-in user. Pass the
 * refused token: the server is then asked only once for all requests of all tabs that were refused with it. If the
 * server refuses the renewal, the session ends in every tab.
 */
export async function refreshToken(db: LocalDatabase, refused?: string): Promise<string | undefined> {
  try {
    return await exclusively('token_refresh', () => renewPair(db, refused), AbortSignal.timeout(4 * TIME_LIMIT))
  } catch (error) {
    console.error('The token could not be renewed.', error)
    return undefined
  }
}

/**
 * Like `refreshToken`, but only for this user: another one may have signed in by now, and their token must not be used.
 */
export async function refreshTokenOf(user: Identity, db: LocalDatabase, refused: string) {
  const renewed = await refreshToken(db, refused)
  return isSameUser(await storedUser(db), user) ? renewed : undefined
}

async function renewPair(db: LocalDatabase, refused?: string): Promise<string | undefined> {
  const user = await storedUser(db)
  if (!user || (refused && user.token !== refused)) return user?.token

  const isStillStored = (current?: SessionUser | null) => current?.refreshToken === user.refreshToken
  const pair = await requestPair(user)
  if (pair === 'refused') {
    // Without locks (plain http) another tab may have renewed the token first. Give it time to store the new pair.
    await pause(GRACE)
    const isAccident = user.refreshToken === perhapsUsed
    if (isStillStored(await storedUser(db))) await cleanupDatabase(db, { isRefused: true, isAccident })
  } else if (pair) {
    await db.modifyLocal('usermeta', (document) =>
      document?.user && isStillStored(document.user) ? { ...document, user: { ...document.user, ...pair } } : undefined,
    )
  }
  const current = await storedUser(db)
  return current?.token === user.token ? undefined : current?.token
}

/** The time limit of one request, in ms. It is long because the server returns a new pair only once. */
const TIME_LIMIT = 20_000
/** Delays before the retries, in ms. */
const PAUSES = [500, 2000]
const GRACE = 500

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
const storedUser = async (db: LocalDatabase) => (await db.getLocal('usermeta'))?.user

/** The refresh token of a request whose answer was lost. The server may have used it up. */
let perhapsUsed: string | undefined

/**
 * Requests a new pair of tokens. Returns undefined when the server cannot be reached: the old pair may still be valid.
 */
async function requestPair({ baseUrl, refreshToken }: SessionUser) {
  for (const wait of [...PAUSES, undefined]) {
    try {
      const { data } = await httpClient.put<Partial<Pick<SessionUser, 'token' | 'refreshToken'>>>({
        url: `${baseUrl}/api/Auth/RefreshToken`,
        headers: { 'x-tarnwell-apiurl': baseUrl },
        contentType: 'application/json',
        body: { refreshToken, application: AppIdentifier.tarnwell20 },
        signal: AbortSignal.timeout(TIME_LIMIT),
      })
      if (data.token && data.refreshToken) return { token: data.token, refreshToken: data.refreshToken }
    } catch (error) {
      if (error instanceof HttpError && [400, 401].includes(error.status)) return 'refused'
    }
    perhapsUsed = refreshToken
    if (wait) await pause(wait)
  }
  return undefined
}
