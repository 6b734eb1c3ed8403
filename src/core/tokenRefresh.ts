import { shortId } from '../lib/text.ts'
import { cleanupDatabase, type Identity, isSameUser, type LocalDatabase, type SessionUser } from './database.ts'
import { HttpError, httpClient } from './http.ts'
import { exclusively } from './tabs.ts'

/** Identifies this program to the server when the user signs in and when tokens are renewed. */
export const AppIdentifier = { tarnwell20: 'tarnwell2.0' } as const

/**
 * Returns a newer token than the refused one, or undefined when there is none. Every tab receives it as part of the
 * signed-in user. The server is asked only once for all requests of all tabs that were refused with the same token. If
 * it refuses the renewal, the session ends in every tab.
 */
export async function refreshToken(db: LocalDatabase, refused: string): Promise<string | undefined> {
  try {
    const renew = () => inTurn(db, () => renewPair(db, refused))
    return await exclusively('token_refresh', renew, AbortSignal.timeout(4 * TIME_LIMIT))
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

async function renewPair(db: LocalDatabase, refused: string): Promise<string | undefined> {
  const user = await storedUser(db)
  if (user?.token !== refused) return user?.token

  const isStillStored = (current?: SessionUser | null) => current?.refreshToken === user.refreshToken
  const answer = await requestPair(db, user)
  if (answer && 'isRefused' in answer) {
    const { benutzerCode, email, baseUrl } = user
    const endedUser = { benutzerCode, email, baseUrl }
    if (isStillStored(await storedUser(db))) await cleanupDatabase(db, { ...answer, endedUser })
  } else if (answer)
    await db.modifyLocal('usermeta', (document) =>
      document?.user && isStillStored(document.user)
        ? { ...document, user: { ...document.user, ...answer }, sentRefreshToken: undefined }
        : undefined,
    )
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
 * Runs a task while no other tab runs one, also on plain http, where browsers offer no locks. There, the running tab
 * answers the waiting ones, so that they notice when it has closed.
 */
async function inTurn<T>(db: LocalDatabase, task: () => Promise<T>): Promise<T> {
  if (globalThis.navigator?.locks) return task()
  const turn = shortId()
  const questions = new BroadcastChannel(turn)
  questions.onmessage = () => questions.postMessage(HERE)
  try {
    await takeTurn(db, turn)
    return await task()
  } finally {
    await endTurn(db, turn).finally(() => questions.close())
  }
}

async function takeTurn(db: LocalDatabase, turn: string): Promise<void> {
  let other: string | undefined
  await db.modifyLocal('renewal', (document) => {
    other = document?.turn
    return other ? undefined : { turn }
  })
  if (!other) return
  if (await isAnswering(other)) await pause(200)
  else await endTurn(db, other)
  return takeTurn(db, turn)
}

const endTurn = (db: LocalDatabase, turn: string) =>
  db.modifyLocal('renewal', (document) => (document?.turn === turn ? {} : undefined))

const HERE = 'here'
/** In ms. A busy tab answers late. */
const PATIENCE = 2000

async function isAnswering(turn: string) {
  const tab = new BroadcastChannel(turn)
  const answer = new Promise<boolean>((resolve) => {
    // Other waiting tabs ask on the same channel.
    tab.onmessage = ({ data }) => data === HERE && resolve(true)
    setTimeout(resolve, PATIENCE, false)
  })
  tab.postMessage('')
  return answer.finally(() => tab.close())
}

/**
 * Stores the refresh token before it is sent, because the tab may close before the answer arrives. Returns whether it
 * was sent before without an answer: the server may have used it up.
 */
async function noteRequest(db: LocalDatabase, { refreshToken }: SessionUser) {
  let wasSent = false
  await db.modifyLocal('usermeta', (document) => {
    if (document?.user?.refreshToken !== refreshToken) return undefined
    wasSent = document.sentRefreshToken === refreshToken
    return { ...document, sentRefreshToken: refreshToken }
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
