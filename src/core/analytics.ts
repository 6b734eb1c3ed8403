import { deployment } from './deployment.ts'

/** The names that the analytics service knows, including the trailing space of one of them. */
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
  /** The place in the program where the action started. */
  entryPoint?: string
  /** The entity, statistic or link that the event is about. */
  name?: string
  /** The column that the user has filtered. */
  filterElement?: string
}

interface GlobalProperties {
  userId?: number
  customerId?: unknown
}

const { analyticsKey, analyticsAddress } = deployment
/**
 * Loads only if the deployment sets both: without an address, the library would send the events to its vendor. Events
 * sent before it has loaded wait for it.
 */
const client = analyticsKey && analyticsAddress ? import('@amplitude/analytics-browser') : undefined
let globalProperties: GlobalProperties = {}

/** Sets the current user. Call it again whenever the user changes. */
export function initAnalytics(properties: GlobalProperties) {
  globalProperties = properties
  send((analytics) =>
    analytics.init(analyticsKey!, {
      serverUrl: analyticsAddress,
      // Sends only the events above, and requests no configuration from the vendor.
      autocapture: false,
      remoteConfig: { fetchRemoteConfig: false },
    }),
  )
}

export function trackEvent(event: AnalyticsEvent, properties: EventProperties = {}) {
  const all = { ...globalProperties, ...properties }
  send((analytics) => analytics.track(event, all))
}

/** Failures are only logged: the user does not need the analytics service. */
function send(call: (analytics: typeof import('@amplitude/analytics-browser')) => unknown) {
  client?.then(call).catch((error: unknown) => console.debug('Analytics is not available.', error))
}
