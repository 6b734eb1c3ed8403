import { cleanupDatabase, type Identity, isSameUser, type LocalDatabase, type SessionUser } from './database.ts'
import { HttpError, httpClient } from './http.ts'
import { exclusively } from './tabs.ts'

/** Names this program to the server, at sign-in and when tokens are refreshed. */
export const AppIdentifier = { tarnwell20: 'tarnwell2.0' } as const

/**
 * Gives a token that still works, or undefined when there is none; a new one reaches every tab with the signed-in user.
 * However many requests of however many tabs were refused with one token, the server is asked once: name that token.
 * A refresh that the server refuses ends the session in every tab.
 */
export async function refreshToken(db: LocalDatabase, refused?: string): Promise<string | undefined> {
  try {
    return await exclusively('token_refresh', () => renewPair(db, refused), AbortSignal.timeout(4 * TIME_LIMIT))
  } catch (error) {
    console.error('The token could not be renewed.', error)
    return undefined
  }
}

/** The same for requests of one user: by the time of a refusal somebody else may have signed in, and his token is not for them. */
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
    // Where tabs cannot wait for each other another one may have been faster: its new pair is then on the way.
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

/** For one answer, in ms. A slow server gets its time: it gives a new pair only once. */
const TIME_LIMIT = 20_000
/** Before the server is asked once more, in ms. */
const PAUSES = [500, 2000]
const GRACE = 500

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
const storedUser = async (db: LocalDatabase) => (await db.getLocal('usermeta'))?.user

/** The refresh token with which an answer got lost. */
let perhapsUsed: string | undefined

/** A lost answer is no refusal. Undefined when the server cannot be reached for a while: the old pair may still be good. */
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
