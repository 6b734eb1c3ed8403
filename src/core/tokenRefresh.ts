import { firstValueFrom, switchMap, timer } from 'rxjs'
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
  if (!(await takeTurn(db, user))) {
    await othersTurnEnds(db)
    return renewPair(db, refused ?? user.token)
  }

  const isStillStored = (current?: SessionUser | null) => current?.refreshToken === user.refreshToken
  const answer = await requestPair(db, user)
  if (answer && 'isRefused' in answer) {
    if (isStillStored(await storedUser(db))) await cleanupDatabase(db, answer)
  } else
    await db.modifyLocal('usermeta', (document) => {
      if (!document?.user || !isStillStored(document.user)) return undefined
      const next = { ...document, renewingUntil: undefined }
      return answer ? { ...next, user: { ...document.user, ...answer }, sentRefreshToken: undefined } : next
    })
  const current = await storedUser(db)
  return current?.token === user.token ? undefined : current?.token
}

/** The time limit of one request, in ms. It is long because the server returns a new pair only once. */
const TIME_LIMIT = 20_000
/** Delays before the retries, in ms. */
const PAUSES = [500, 2000]

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
const storedUser = async (db: LocalDatabase) => (await db.getLocal('usermeta'))?.user

/**
 * On plain http browsers offer no locks. There, the tab that renews the pair stores until when the other tabs must wait
 * for it. Returns false if it is another tab's turn.
 */
async function takeTurn(db: LocalDatabase, { refreshToken }: SessionUser) {
  if (globalThis.navigator?.locks) return true
  let isTaken = false
  await db.modifyLocal('usermeta', (document) => {
    isTaken = !!document?.renewingUntil && document.renewingUntil > Date.now()
    if (isTaken || document?.user?.refreshToken !== refreshToken) return undefined
    return { ...document, renewingUntil: endOfTurn() }
  })
  return !isTaken
}
const endOfTurn = () => Date.now() + TIME_LIMIT + Math.max(...PAUSES)

const othersTurnEnds = (db: LocalDatabase) => {
  const restOfTurn = (until = 0) => timer(Math.max(0, until - Date.now()))
  return firstValueFrom(db.local$('usermeta').pipe(switchMap((document) => restOfTurn(document?.renewingUntil))))
}

/**
 * Stores the refresh token before it is sent, because the tab may close before the answer arrives. Returns whether it
 * was sent before without an answer: the server may have used it up. Also prolongs the tab's turn.
 */
async function noteRequest(db: LocalDatabase, { refreshToken }: SessionUser) {
  let wasSent = false
  await db.modifyLocal('usermeta', (document) => {
    if (document?.user?.refreshToken !== refreshToken) return undefined
    wasSent = document.sentRefreshToken === refreshToken
    return { ...document, sentRefreshToken: refreshToken, renewingUntil: endOfTurn() }
  })
  return wasSent
}

/**
 * Requests a new pair of tokens. Returns undefined when the server cannot be reached: the old pair may still be valid.
 */
async function requestPair(db: LocalDatabase, user: SessionUser) {
  const { baseUrl, refreshToken } = user
  for (const wait of [...PAUSES, undefined]) {
    const isAccident = await noteRequest(db, user)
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
      if (error instanceof HttpError && [400, 401].includes(error.status)) return { isRefused: true, isAccident }
    }
    if (wait) await pause(wait)
  }
  return undefined
}
