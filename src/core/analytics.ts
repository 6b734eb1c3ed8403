import { deployment } from './deployment.ts'

/** The names as the analytics service knows them; the blank at the end of one is part of it. */
export type AnalyticsEvent =
  | 'MainNavigationTap'
  | 'Search'
  | 'StartWorkTime'
  | 'StopWorkTime'
  | 'PauseWorkTime'
  | 'ResumeWorkTime'
  | 'AddProjectTime'
  | 'EditProjectTime'
  | 'SaveProjectTime'
  | 'OpenList'
  | 'CloseList'
  | 'FilterList'
  | 'TabListSettings'
  | 'TabFilter'
  | 'AddElement'
  | 'SaveElement'
  | 'DeleteElement'
  | 'EditElement'
  | 'OpenFilePage'
  | 'CloseFilePage'
  | 'AddFile'
  | 'AddFileFromImprint'
  | 'OpenStatistic'
  | 'TabElementControlCenter '
  | 'AddVacation'
  | 'OpenProjectTimeSettings'
  | 'OpenERPSettings'
  | 'OpenCalendarSettings'
  | 'SaveEMailTemplate'
  | 'AddEMailTemplate'
  | 'EditEMailTemplate'
  | 'AddEMailSignature'
  | 'SaveEMailSignature'
  | 'EditEMailSignature'
  | 'AddTextBuildingBlock'
  | 'SaveTextBuildingBlock'
  | 'EditTextBuildingBlock'
  | 'OpenInboundInvoiceSettings'
  | 'OpenHomeWidgetSettings'
  | 'OpenTableSettings'

interface EventProperties {
  /** Where the action started. */
  entryPoint?: string
  /** The entity, statistic or link that it is about. */
  name?: string
  /** The column whose filter was set. */
  filterElement?: string
}

interface GlobalProperties {
  userId?: number
  customerId?: unknown
}

const { analyticsKey, analyticsAddress } = deployment
/** Loaded only where the deployment names a key; events sent before it is there wait for it. */
const client = analyticsKey ? import('@amplitude/analytics-browser') : undefined
let globalProperties: GlobalProperties = {}

/** Says who uses the program; to be called again whenever that changes. */
export function initAnalytics(properties: GlobalProperties) {
  globalProperties = properties
  send((analytics) =>
    analytics.init(analyticsKey!, {
      serverUrl: analyticsAddress,
      // Only the events above leave the page, and nothing is asked of the service's maker.
      autocapture: false,
      remoteConfig: { fetchRemoteConfig: false },
    }),
  )
}

export function trackEvent(event: AnalyticsEvent, properties: EventProperties = {}) {
  const all = { ...globalProperties, ...properties }
  send((analytics) => analytics.track(event, all))
}

/** A service that cannot be reached is no trouble of the user's. */
function send(call: (analytics: typeof import('@amplitude/analytics-browser')) => unknown) {
  client?.then(call).catch((error: unknown) => console.debug('Analytics is not available.', error))
}
