import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import type { SessionUser } from '../../core/database.ts'
import { appConfig, type ConfigurationName, deployment, isReachable } from '../../core/deployment.ts'
import { HttpError, httpClient } from '../../core/http.ts'
import { AppIdentifier } from '../../core/tokenRefresh.ts'
import { type LoginAnswer, type MfaMode, mfaModeOf, sessionUserOf } from './sessionUser.ts'

/** The discovery service's names for the configurations. */
const ENVIRONMENT_LABELS: Record<ConfigurationName, string> = {
  development: 'Dev',
  preview: 'Dev',
  staging: 'Staging',
  production: 'Production',
}

/** The server's error type for "second factor required". */
const SECOND_FACTOR_WANTED = 15

/** A failed sign-in. `type` selects the text of the message. */
export class SignInError extends Error {
  constructor(
    readonly type: number | 'UNKNOWN' | 'OFFLINE' | 'INSECURE' | 'UNAVAILABLE' | 'ADDRESS',
    readonly mfaMode?: MfaMode,
  ) {
    super(`Sign-in failed (${type})`)
  }
}

export interface Server {
  /** Scheme, host and port; empty for the page's own origin. */
  origin: string
  /** The base address of the REST paths. */
  apiRoot: string
}

/** Asks the discovery service for the server of the user's company. */
export async function discoverServer(username: string): Promise<Server> {
  if (!deployment.discoveryOrigin) return serverAt(location.origin)
  const domain = username.split('@')[1]
  const { data } = await httpClient
    .get({
      url: `${deployment.discoveryOrigin}/api/service/autodiscoverserver`,
      params: { ...(domain && { domain }), environment: ENVIRONMENT_LABELS[appConfig.configuration] },
      contentType: 'application/json',
    })
    .catch((failure: unknown) => {
      if (!(failure instanceof HttpError)) throw new SignInError('OFFLINE')
      // Only these statuses are about the user. Others mean that the service is busy or out of order.
      throw new SignInError([403, 404].includes(failure.status) ? failure.status : faultOf(failure))
    })
  return serverAt((Array.isArray(data) && data[0]) || '')
}

export const serverAt = (origin: string, apiRoot = `${origin}/api`): Server => ({ origin, apiRoot })

/** Parses a server address typed by the user, which can include a path. Returns undefined if it is invalid. */
export function typedServer(address: string): Server | undefined {
  const apiRoot = address.trim().replace(/\/$/, '')
  if (!/^https?:\/\//i.test(apiRoot) || !URL.canParse(apiRoot)) return undefined
  return serverAt(new URL(apiRoot).origin, apiRoot)
}

/** The digest is sent instead of the password. */
export const passwordDigest = (password: string) => bytesToHex(md5(utf8ToBytes(password)))

export interface Credentials {
  username: string
  passwordHash: string
  mfaCode: string | null
}

/** Signs in and returns the user for the session. Rejects with a `SignInError`. */
export async function signIn({ origin, apiRoot }: Server, credentials: Credentials): Promise<SessionUser> {
  const { data } = await httpClient
    .post({
      url: `${apiRoot}/Auth/login`,
      headers: { 'x-tarnwell-apiurl': origin },
      contentType: 'application/json',
      body: { ...credentials, application: AppIdentifier.tarnwell20 },
    })
    .catch((failure: unknown) => {
      console.error('Login Error:', failure)
      if (failure instanceof HttpError) throw refusalOf(failure)
      // The page's content security policy can allow more, so the address is only checked after a failure.
      throw new SignInError(!origin || isReachable(origin) ? 'OFFLINE' : 'INSECURE')
    })
  const answer = data as LoginAnswer | null
  if (answer === null) throw new SignInError(404)
  if (answer.mandanten?.length === 0) throw new SignInError(403)
  // The answer of a page or of another program.
  if (!('token' in Object(answer))) throw new SignInError('ADDRESS')
  if (
    !answer.token ||
    !answer.refreshToken ||
    !Number.isInteger(answer.benutzerCode) ||
    !Array.isArray(answer.mandanten)
  )
    throw new SignInError('UNKNOWN')
  return sessionUserOf(answer, origin)
}

/** Parses the server's reason, which is JSON. Other texts do not come from the server. */
function refusalOf(failure: HttpError) {
  try {
    const { type, mfaMode } = JSON.parse(failure.data)
    if (typeof type === 'number')
      return new SignInError(type, type === SECOND_FACTOR_WANTED ? mfaModeOf(mfaMode) : undefined)
  } catch {
    // The response is not from the server, but, for example, a proxy's error page.
  }
  return new SignInError([404, 405].includes(failure.status) ? 'ADDRESS' : faultOf(failure))
}

/** Proxies answer with these statuses while the server behind them restarts. */
const faultOf = ({ status }: HttpError) => ([502, 503, 504].includes(status) ? 'UNAVAILABLE' : 'UNKNOWN')

/** Lets the server send the code by email. The answer is ignored, because users see whether the email arrives. */
export const requestMailCode = ({ origin }: Server, username: string) =>
  fetch(`${origin}/api/auth/mfacode?mailAddress=${encodeURIComponent(username)}`).catch((error: unknown) =>
    console.error('The code could not be requested.', error),
  )
