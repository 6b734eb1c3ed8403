import {
  addIntegration,
  browserTracingIntegration,
  captureException,
  init,
  makeFetchTransport,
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
    transport: makeCleanTransport,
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
    })
    addIntegration(replay)
  }
}

/**
 * Removes query strings and the addresses of people. Links contain filters and e-mail addresses, and some addresses of
 * the server a token.
 */
export const clean = (text: string) =>
  text
    .replace(/\?[\w.%-]+=[^"\s\\]*/g, '')
    .replace(/(tel:|mailto:)[^"\\]+|[\p{L}\p{M}\w.+%-]+@[\p{L}\p{M}\w-]+\.[\p{L}\p{M}\w.-]+/gu, '$1***')

type Transport = ReturnType<typeof makeFetchTransport>
type Envelope = Parameters<Transport['send']>[0]
type Item = [header: object, content: string | Uint8Array | { user?: object }]

/** Cleans everything that is sent. The library's own hooks do not see the recorded pages. */
function makeCleanTransport(options: Parameters<typeof makeFetchTransport>[0]): Transport {
  const transport = makeFetchTransport(options)
  return {
    ...transport,
    send: ([headers, items]) => transport.send([headers, (items as Item[]).map(cleanItem)] as Envelope),
  }
}

function cleanItem([header, content]: Item): Item {
  if (content instanceof Uint8Array) return [header, content]
  if (typeof content === 'object')
    return [header, { ...JSON.parse(clean(JSON.stringify(content))), user: content.user }]
  const text = clean(content)
  return [{ ...header, length: new TextEncoder().encode(text).length }, text]
}
