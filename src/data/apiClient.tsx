import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client'
import { CombinedGraphQLErrors, ServerError, ServerParseError } from '@apollo/client/errors'
import { BatchHttpLink } from '@apollo/client/link/batch-http'
import { SetContextLink } from '@apollo/client/link/context'
import { ErrorLink } from '@apollo/client/link/error'
import { GraphQLWsLink } from '@apollo/client/link/subscriptions'
import { ApolloProvider } from '@apollo/client/react'
import { OperationTypeNode } from 'graphql'
import { CloseCode, createClient } from 'graphql-ws'
import { DateTime } from 'luxon'
import { type ReactNode, use, useEffect, useState } from 'react'
import {
  defer,
  finalize,
  firstValueFrom,
  from,
  mergeMap,
  NEVER,
  repeat,
  retry,
  Subject,
  share,
  tap,
  throwError,
  timer,
} from 'rxjs'
import { refreshUserAction, useDispatch } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { areApiErrorsHidden, notifyOffline, notifyOnce } from '../core/notify.ts'
import { fetchOrTakeEarly } from '../core/pageStart.ts'
import { useTenant } from '../core/tenant.tsx'
import { refreshTokenOf } from '../core/tokenRefresh.ts'
import { type SessionUser, useIsSessionEnded, useUser } from '../core/user.tsx'
import { ApiVersionLinkContext } from '../core/version.ts'
import { type TextKey, t } from '../i18n/texts.ts'
import { useLatest } from '../lib/useLatest.ts'
import { entityDefinitions } from '../model/index.ts'
import { ServerErrors } from './serverErrors.ts'

/** Without this list the cache cannot match fragments on fields that hold several kinds of record. */
const possibleTypes = Object.fromEntries(
  Object.values(entityDefinitions).map(({ remote }) => [remote.fragmentName, [] as string[]]),
)

/** Without a link, requests are never answered. */
const createApiClient = (link = new ApolloLink(() => NEVER)) =>
  new ApolloClient({
    // Only for requests without records: locks, groups and sums. Lists and forms bypass the cache.
    cache: new InMemoryCache({ possibleTypes }),
    link,
    defaultOptions: {
      watchQuery: { fetchPolicy: 'cache-and-network', nextFetchPolicy: 'cache-first' },
      // Lists are notified of changes and reload their rows.
      mutate: { fetchPolicy: 'no-cache' },
    },
  })

/**
 * Emits when the WebSocket connection or a subscription is back, because changes in the meantime were not announced,
 * and when the user has signed in again after the end of a session, because requests in the meantime were refused.
 */
export const reconnected = new Subject<void>()

/** Undefined after the WebSocket connection was lost, until it is back. */
let connection: object | undefined = {}
/**
 * Returns a mark that stays the same as long as the server announces all changes. While it cannot, each mark is new: a
 * record can have been changed or deleted since it was read.
 */
export const announcementsMark = () => connection ?? {}

/**
 * Provides the client for the signed-in user's server and the active tenant. Every user and tenant gets a new client,
 * and all components below are mounted again, so an answer never reaches another tenant.
 */
export function ApiClientProvider({ children }: { children: ReactNode }) {
  const user = useUser()
  const { activeTenant } = useTenant()
  const tenant = user?.mandanten.find(({ code }) => code === activeTenant)?.code ?? user?.mandanten[0]?.code
  return (
    <Connection key={`${user?.baseUrl} ${user?.benutzerCode} ${tenant}`} user={user} tenant={tenant}>
      {children}
    </Connection>
  )
}

interface ConnectionProps {
  user: SessionUser | null
  tenant: number | undefined
  children: ReactNode
}

function Connection({ user, tenant, children }: ConnectionProps) {
  const dispatch = useDispatch()
  const db = useDatabase()
  const versionLink = use(ApiVersionLinkContext)?.link
  const token = useLatest(user?.token ?? '')

  const [{ client, close }] = useState(() => {
    // A user without a tenant gets no answers.
    if (!user || tenant === undefined) return { client: createApiClient(), close: () => {} }
    const { link, close } = createLinkChain({
      baseUrl: user.baseUrl,
      tenant,
      token: () => token.current,
      refreshToken: (refused) => refreshTokenOf(user, db, refused),
      versionLink,
    })
    return { client: createApiClient(link), close }
  })
  useEffect(() => close, [close])

  const userCode = user?.benutzerCode
  const isEnded = useIsSessionEnded()
  useEffect(() => {
    // The sign-in returns only some of the user's fields, also when it continues a session.
    if (typeof userCode === 'number' && !isEnded) dispatch(refreshUserAction(userCode, client))
  }, [userCode, isEnded, client, dispatch])
  useEffect(() => (isEnded ? () => reconnected.next() : undefined), [isEnded])

  return <ApolloProvider client={client}>{children}</ApolloProvider>
}

interface ChainOptions {
  baseUrl: string
  tenant: number
  /** Returns the current token, which is renewed during the lifetime of the client. */
  token: () => string
  /** Returns undefined when there is no newer token than the refused one. */
  refreshToken: (refused: string) => Promise<string | undefined>
  versionLink?: ApolloLink
}

/** The code with which browsers close a WebSocket that could not connect. */
const CONNECTION_FAILED = 1006
/** Stored after the user was told that live changes are missing, until a WebSocket connects again. */
const TOLD_OF_MISSING_CHANGES = 'toldOfMissingChanges'

/** The longest delay between two attempts to connect, in ms. Lists stay outdated until one succeeds. */
const LONGEST_WAIT = 5000

/** Waits longer after each failure, but not after the browser is online again. */
const untilNextAttempt = (failures: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer)
      removeEventListener('online', end)
      resolve()
    }
    // Each page has its own delay, because a server that restarts ends the connections of all users.
    const timer = setTimeout(end, Math.min(1000 * 2 ** failures, LONGEST_WAIT) * (0.5 + Math.random() / 2))
    addEventListener('online', end)
  })

/** The average delay before the subscriptions that the server has ended start again, in ms. */
const RENEWAL = 10_000
/** How long a subscription must last to count as started, in ms. The server only reports refusals. */
const STARTED_AFTER = 1000

function createLinkChain({ baseUrl, tenant, token, refreshToken, versionLink }: ChainOptions) {
  const uri = `${baseUrl}/graphql`
  let isServerAnswering = false
  const http = ApolloLink.from([
    new ApolloLink((operation, forward) =>
      forward(operation).pipe(
        tap({ next: () => (isServerAnswering = true), error: () => (isServerAnswering = false) }),
      ),
    ),
    timezoneLink,
    new SetContextLink(({ headers }) => ({
      headers: {
        ...headers,
        // With the library's default, a 401 can arrive as a GraphQL answer, and the token would not be renewed.
        accept: 'application/json',
        authorization: `bearer ${token()}`,
        'x-tarnwell-mandant': String(tenant),
        'x-tarnwell-apiurl': baseUrl,
      },
    })),
    new ErrorLink(({ error, operation }) => showError(error as Error, operation)),
    createSendOnceLink(),
    createTokenRefreshLink(refreshToken),
    versionLink ?? passOn,
    ApolloLink.split(
      travelsAlone,
      // Sent immediately, without waiting for other operations.
      new BatchHttpLink({ uri, fetch: fetchOrTakeEarly, batchMax: 1 }),
      // Batches everything that a screen requests when it opens. The default of 10 ms would only add a delay.
      new BatchHttpLink({ uri, fetch: fetchOrTakeEarly, batchKey: batchKeyOf, batchInterval: 1 }),
    ),
  ])

  /** The token that the WebSocket has sent. Another tab may have renewed it by the time the server refuses it. */
  let offered = ''
  let isConnected = false
  let hasConnected = false
  let failures = 0
  const socket = createClient({
    // The server's address can be relative, but older browsers need an absolute one for a WebSocket.
    url: new URL(uri, location.href).href.replace('http', 'ws'),
    connectionParams: () => {
      offered = token()
      return { authorization: `bearer ${offered}`, 'x-tarnwell-mandant': tenant }
    },
    shouldRetry: () => true,
    retryAttempts: Number.POSITIVE_INFINITY,
    retryWait: untilNextAttempt,
    on: {
      connected: (_socket, _payload, wasRetry) => {
        localStorage.removeItem(TOLD_OF_MISSING_CHANGES)
        // A connection after a regular end is not a retry.
        if (wasRetry || hasConnected) reconnected.next()
        isConnected = hasConnected = true
        connection ??= {}
      },
      // A page that sends no requests learns only here that its token has expired.
      closed: (event) => {
        isConnected = false
        connection = undefined
        const { code } = event as CloseEvent
        if (code === CloseCode.Forbidden) void refreshToken(offered)
        // Some proxies do not pass on WebSockets. All else works, so the user would not notice.
        const isOnlyProblem = isServerAnswering && navigator.onLine
        if (code !== CONNECTION_FAILED || hasConnected || !isOnlyProblem || ++failures !== 3) return
        if (!localStorage.getItem(TOLD_OF_MISSING_CHANGES)) notifyOnce({ text: t('ERROR.NO_LIVE_CHANGES') })
        localStorage.setItem(TOLD_OF_MISSING_CHANGES, 'true')
      },
    },
  })
  /**
   * Ended subscriptions start again at the same moment, so that the page reloads only once. Each page has its own moment,
   * because a server that restarts ends the subscriptions of all users.
   */
  const renewal = defer(() => timer(RENEWAL * (0.5 + Math.random()))).pipe(share())
  const reportStart = timer(STARTED_AFTER).pipe(
    tap(() => reconnected.next()),
    share(),
  )
  /** The connection is restored automatically, but a subscription that the server has ended must start again. */
  const renewalLink = new ApolloLink((operation, forward) => {
    let isRenewed = false
    return defer(() => {
      // Without a connection, `connected` reports the new one.
      const reporting = isRenewed && isConnected ? reportStart.subscribe() : undefined
      isRenewed = true
      return forward(operation).pipe(finalize(() => reporting?.unsubscribe()))
    }).pipe(repeat({ delay: () => renewal }), retry({ delay: () => renewal }))
  })
  const isSubscription = ({ operationType }: ApolloLink.Operation) => operationType === OperationTypeNode.SUBSCRIPTION
  return {
    link: ApolloLink.split(isSubscription, renewalLink.concat(new GraphQLWsLink(socket)), http),
    // Disposing a socket that is still connecting rejects.
    close: () => void Promise.resolve(socket.dispose()).catch(() => {}),
  }
}

const passOn = new ApolloLink((operation, forward) => forward(operation))

const timezoneLink = new SetContextLink(({ headers }) => ({
  headers: { ...headers, 'x-tarnwell-timezone': DateTime.local({ locale: 'en' }).toFormat('ZZ') },
}))

export const isUnauthorizedError = (error: unknown) => ServerError.is(error) && error.statusCode === 401

/** Whether a retry can succeed. The server would refuse a refused request again. */
export const isPassing = (error: unknown) => !CombinedGraphQLErrors.is(error) && !isUnauthorizedError(error)

/**
 * Prevents that a mutation is stored twice, if its context contains `find`. That function returns the answer if the server
 * has already stored the mutation. It is called when an answer is lost. From then on it is also called before each
 * mutation, because the user may be repeating one.
 */
function createSendOnceLink() {
  let isAnswerLost = false
  return new ApolloLink((operation, forward) => {
    const { find } = operation.getContext() as { find?: () => Promise<ApolloLink.Result['data']> }
    if (!find) return forward(operation)
    const send = async () => {
      const stored = isAnswerLost && (await find())
      return stored ? { data: stored } : firstValueFrom(forward(operation))
    }
    const findLost = async (error: unknown) => {
      isAnswerLost ||= isPassing(error)
      const data = isPassing(error) && (await find().catch(() => undefined))
      if (!data) throw error
      return { data }
    }
    return from(send().catch(findLost))
  })
}

/**
 * Repeats a request once with a new token if the server refuses the old one. Without a new token, the refusal stands.
 */
const createTokenRefreshLink = (refreshToken: ChainOptions['refreshToken']) =>
  new ErrorLink(({ error, operation, forward }) => {
    if (!isUnauthorizedError(error)) return
    const refused = String(operation.getContext().headers?.authorization).replace(/^bearer /i, '')
    return from(refreshToken(refused)).pipe(
      mergeMap((renewed) => {
        if (!renewed) return throwError(() => error)
        operation.setContext(({ headers }) => ({
          headers: { ...headers, authorization: `Bearer ${renewed}` },
          // It is no longer the first request of the page.
          fetchOptions: undefined,
        }))
        return forward(operation)
      }),
    )
  })

const travelsAlone = ({ getContext }: ApolloLink.Operation) => {
  const { batch = true } = getContext()
  return !batch || (batch === true && !!(window as { dev?: { batchModeDisabled?: boolean } }).dev?.batchModeDisabled)
}

/** Operations with the same key are batched: by default all, or those with the same `batch` text. */
function batchKeyOf({ getContext }: ApolloLink.Operation) {
  const { http, fetchOptions, credentials, headers, batch = true } = getContext()
  return typeof batch === 'string' ? batch : JSON.stringify({ http, options: fetchOptions, credentials, headers })
}

/** The message that was shown for an error. */
const told = new WeakMap<Error, number>()

function showError(error: Error, { operationType, getContext }: ApolloLink.Operation) {
  const isMutation = operationType === OperationTypeNode.MUTATION
  // Without a token, the sign-in page or the next renewal takes over. A mutation, however, is lost.
  if (isUnauthorizedError(error) && !isMutation) return
  // Requests in the background are retried automatically.
  const isSilent = !!getContext().background || areApiErrorsHidden()
  const say = (text: string, cause?: Error) => {
    if (isSilent) return
    // All operations of a batch fail with the same error.
    const key = (cause && told.get(cause)) ?? notifyOnce({ text, variant: 'error', error: cause })
    if (cause) told.set(cause, key)
    getContext().onTold?.(key)
  }
  const show = (cause: Error) => say(t('ERROR.COULD_NOT_REACH_SERVICE'), cause)
  if (!CombinedGraphQLErrors.is(error)) {
    console.error('[Network error]: ', error)
    // Without a connection, the page shows that it is offline, and lists retry. A mutation, however, is lost.
    const hasAnswered = ServerError.is(error) || ServerParseError.is(error)
    if (!hasAnswered && !isMutation) return
    if (hasAnswered || navigator.onLine) show(error)
    else if (!isSilent) notifyOffline()
    return
  }
  // The caller shows the server's own message.
  if (getContext().tellsRefusals) return
  for (const one of error.errors) {
    console.error('[GraphQL error]:', one)
    if (!ServerErrors.shouldShowError(error.errors)) continue
    if (!ServerErrors.hasTranslation(one)) show(new Error(one.message))
    // The text of this code is about seeing a time card.
    else if (isMutation && one.extensions!.code === 'USER_RIGHTS') say(t('RIGHTS.MISSING'))
    else say(t(`ERROR.${one.extensions!.code}` as TextKey))
  }
}
