import {
  addIntegration,
  browserTracingIntegration,
  captureException,
  type ErrorEvent,
  init,
  replayIntegration,
  setUser as setReportUser,
  setTag,
} from '@sentry/react'
import { appConfig } from './deployment.ts'
import { APP_VERSION, REVISION } from './version.ts'

const CUSTOMER_TAG = 'tarnwell.customer'

export const start = (dsn: string) =>
  init({
    dsn,
    environment: appConfig.configuration,
    release: `frontend@${APP_VERSION}+${REVISION}`,
    integrations: [browserTracingIntegration()],
    tracesSampleRate: 1,
    tracePropagationTargets: [/tarnwell.*\/graphql$/],
    replaysSessionSampleRate: 0.02,
    replaysOnErrorSampleRate: 1,
    beforeSend: withoutQueries,
    beforeSendTransaction: withoutQueries,
  })

export const report = (error: unknown) => captureException(error)

let replay: ReturnType<typeof replayIntegration> | undefined

/**
 * Records screens only while a user is signed in, so the sign-in page is never recorded. Texts, inputs and pictures are
 * masked.
 */
export function setUser(user: { id: string; customer: string; email?: string } | null) {
  setReportUser(user && { id: user.id, email: user.email })
  setTag(CUSTOMER_TAG, user?.customer)
  if (!user) void replay?.stop()
  else if (replay) replay.startBuffering()
  else {
    replay = replayIntegration({
      useCompression: false,
      maskAllText: true,
      maskAllInputs: true,
      blockAllMedia: true,
      block: ['[data-private]'],
      beforeAddRecordingEvent: clean,
    })
    addIntegration(replay)
  }
}

/** Removes query strings: some addresses of the server contain a token or an e-mail address there. */
const clean = <T>(value: T): T => value && JSON.parse(JSON.stringify(value).replace(/\?[\w.%-]+=[^"\s\\]*/g, ''))

type Report = Pick<ErrorEvent, 'request' | 'breadcrumbs' | 'contexts' | 'spans' | 'exception'>

function withoutQueries<T extends Report>(event: T): T {
  const { request, breadcrumbs, contexts, spans, exception } = event
  return {
    ...event,
    request: clean(request && { ...request, query_string: undefined }),
    breadcrumbs: clean(breadcrumbs),
    contexts: clean(contexts),
    spans: clean(spans),
    exception: clean(exception),
  }
}
