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
import { from, mergeMap, NEVER, Subject, throwError } from 'rxjs'
import { refreshUserAction, useDispatch } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { areApiErrorsHidden, notifyOffline, notifyOnce } from '../core/notify.ts'
import { useTenant } from '../core/tenant.tsx'
import { refreshTokenOf } from '../core/tokenRefresh.ts'
import { type SessionUser, useIsSessionEnded, useUser } from '../core/user.tsx'
import { ApiVersionLinkContext } from '../core/version.ts'
import { type TextKey, t } from '../i18n/texts.ts'
import { useLatest } from '../lib/useLatest.ts'
import { entityDefinitions } from '../model/index.ts'
import { ServerErrors } from './serverErrors.ts'

/** No kind of record is part of another: told so, the client need not wonder where several kinds may stand. */
const possibleTypes = Object.fromEntries(
  Object.values(entityDefinitions).map(({ remote }) => [remote.fragmentName, [] as string[]]),
)

/** Without a link nothing that is asked is ever answered. */
const createApiClient = (link = new ApolloLink(() => NEVER)) =>
  new ApolloClient({
    // What has no records in it: locks, groups, sums. Lists and forms go past it.
    cache: new InMemoryCache({ possibleTypes }),
    link,
    defaultOptions: {
      watchQuery: { fetchPolicy: 'cache-and-network', nextFetchPolicy: 'cache-first' },
      // Lists hear of a change and ask again.
      mutate: { fetchPolicy: 'no-cache' },
    },
  })

/**
 * Fires when the connection for the server's announcements is back, as what happened meanwhile was not announced; and when
 * an ended session goes on, as what was asked meanwhile was refused.
 */
export const reconnected = new Subject<void>()

/**
 * Connects what stands below it with the signed-in user's server, in the active tenant. Every user has a client of his
 * own in every tenant, and what hangs on it goes with it: what was asked in one can only be answered there.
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
    // Who belongs to no company gets no answers.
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
    // The sign-in tells only a part of him, also the one that continues a session.
    if (typeof userCode === 'number' && !isEnded) dispatch(refreshUserAction(userCode, client))
  }, [userCode, isEnded, client, dispatch])
  useEffect(() => (isEnded ? () => reconnected.next() : undefined), [isEnded])

  return <ApolloProvider client={client}>{children}</ApolloProvider>
}

interface ChainOptions {
  baseUrl: string
  tenant: number
  /** The token of this moment: it is renewed while the chain lives. */
  token: () => string
  /** Undefined when there is no other than the refused one. */
  refreshToken: (refused: string) => Promise<string | undefined>
  versionLink?: ApolloLink
}

function createLinkChain({ baseUrl, tenant, token, refreshToken, versionLink }: ChainOptions) {
  const uri = `${baseUrl}/graphql`
  const http = ApolloLink.from([
    timezoneLink,
    new SetContextLink(({ headers }) => ({
      headers: {
        ...headers,
        authorization: `bearer ${token()}`,
        'x-tarnwell-mandant': String(tenant),
        'x-tarnwell-apiurl': baseUrl,
      },
    })),
    new ErrorLink(({ error, operation }) => showError(error as Error, operation)),
    createTokenRefreshLink(refreshToken),
    versionLink ?? passOn,
    ApolloLink.split(
      travelsAlone,
      // Sent at once: there is nobody to wait for.
      new BatchHttpLink({ uri, batchMax: 1 }),
      // What a screen asks for when it opens is asked in one go; the usual 10 ms would only keep everybody waiting.
      new BatchHttpLink({ uri, batchKey: batchKeyOf, batchInterval: 1 }),
    ),
  ])

  /** By the time of a refusal another tab may have renewed the token already. */
  let offered = ''
  const socket = createClient({
    // The page's own server may have no origin in its address, which older browsers want here.
    url: new URL(uri, location.href).href.replace('http', 'ws'),
    connectionParams: () => {
      offered = token()
      return { authorization: `bearer ${offered}`, 'x-tarnwell-mandant': tenant }
    },
    shouldRetry: () => true,
    retryAttempts: Number.POSITIVE_INFINITY,
    on: {
      connected: (_socket, _payload, wasRetry) => wasRetry && reconnected.next(),
      // A page that only listens would never learn that its token has run out.
      closed: (event) => {
        if ((event as CloseEvent).code === CloseCode.Forbidden) void refreshToken(offered)
      },
    },
  })
  const isSubscription = ({ operationType }: ApolloLink.Operation) => operationType === OperationTypeNode.SUBSCRIPTION
  return {
    link: ApolloLink.split(isSubscription, new GraphQLWsLink(socket), http),
    // What was still being connected has nothing to close.
    close: () => void Promise.resolve(socket.dispose()).catch(() => {}),
  }
}

const passOn = new ApolloLink((operation, forward) => forward(operation))

const timezoneLink = new SetContextLink(({ headers }) => ({
  headers: { ...headers, 'x-tarnwell-timezone': DateTime.local({ locale: 'en' }).toFormat('ZZ') },
}))

export const isUnauthorizedError = (error: unknown) => ServerError.is(error) && error.statusCode === 401

/** Whether the same question may be answered the next time; what the server refuses it would refuse once more. */
export const isPassing = (error: unknown) => !CombinedGraphQLErrors.is(error) && !isUnauthorizedError(error)

/** Repeats a request once, with a new token, after its own was refused. Without a new one the refusal stands. */
const createTokenRefreshLink = (refreshToken: ChainOptions['refreshToken']) =>
  new ErrorLink(({ error, operation, forward }) => {
    if (!isUnauthorizedError(error)) return
    const refused = String(operation.getContext().headers?.authorization).replace(/^bearer /i, '')
    return from(refreshToken(refused)).pipe(
      mergeMap((renewed) => {
        if (!renewed) return throwError(() => error)
        operation.setContext(({ headers }) => ({ headers: { ...headers, authorization: `Bearer ${renewed}` } }))
        return forward(operation)
      }),
    )
  })

const travelsAlone = ({ getContext }: ApolloLink.Operation) => {
  const { batch = true } = getContext()
  return !batch || (batch === true && !!(window as { dev?: { batchModeDisabled?: boolean } }).dev?.batchModeDisabled)
}

/** Operations with equal keys travel together: all, or those of one text. */
function batchKeyOf({ getContext }: ApolloLink.Operation) {
  const { http, fetchOptions, credentials, headers, batch = true } = getContext()
  return typeof batch === 'string' ? batch : JSON.stringify({ http, options: fetchOptions, credentials, headers })
}

/** What was said of an error. */
const told = new WeakMap<Error, number>()

function showError(error: Error, { operationType, getContext }: ApolloLink.Operation) {
  const isMutation = operationType === OperationTypeNode.MUTATION
  // Without a token the sign-in page or the next renewal goes on. What the user has sent is lost, though.
  if (isUnauthorizedError(error) && !isMutation) return
  // What the page does by itself is tried again by itself.
  const isSilent = !!getContext().background || areApiErrorsHidden()
  const say = (text: string, cause?: Error) => {
    if (isSilent) return
    // Operations that travel together fail together.
    const key = (cause && told.get(cause)) ?? notifyOnce({ text, variant: 'error', error: cause })
    if (cause) told.set(cause, key)
    getContext().onTold?.(key)
  }
  const show = (cause: Error) => say(t('ERROR.COULD_NOT_REACH_SERVICE'), cause)
  if (!CombinedGraphQLErrors.is(error)) {
    console.error('[Network error]: ', error)
    // Without a connection the page says so itself, and lists ask again; what the user has sent is lost, though.
    const hasAnswered = ServerError.is(error) || ServerParseError.is(error)
    if (!hasAnswered && !isMutation) return
    if (hasAnswered || navigator.onLine) show(error)
    else if (!isSilent) notifyOffline()
    return
  }
  // Who has asked says in the server's words what it objects to.
  if (getContext().tellsRefusals) return
  for (const one of error.errors) {
    console.error('[GraphQL error]:', one)
    if (!ServerErrors.shouldShowError(error.errors)) continue
    if (!ServerErrors.hasTranslation(one)) show(new Error(one.message))
    else say(t(`ERROR.${one.extensions!.code}` as TextKey))
  }
}
