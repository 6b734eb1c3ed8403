import type { EntityType } from '../model/index.ts'
import { recordKindNames, recordKinds } from '../model/kinds.ts'

const CONFIGURATIONS = ['development', 'preview', 'staging', 'production'] as const
export type ConfigurationName = (typeof CONFIGURATIONS)[number]

const isAddress = (value: string) => /^https?:\/\/./.test(value) && URL.canParse(value)
const isOrigin = (value: string) => isAddress(value) && new URL(value).origin === value
/**
 * The host page's content security policy, as delivered, blocks plain http, except to the page's own origin and this
 * computer.
 */
export const isReachable = (value: string) =>
  isAddress(value) && (/^(https:|http:\/\/(localhost|127\.0\.0\.1)\b)/.test(value) || isOwnOrigin(value))
const isOwnOrigin = (value: string) => new URL(value).origin === location.origin
const isCustomerNumber = (value: string) => /^\d+$/.test(value)
const isText = () => true

/**
 * The settings that an installer can make in the host page, with their validation. There are no defaults: an empty
 * setting turns its feature off.
 */
const settings = {
  configuration: {
    isValid: (value: string) => CONFIGURATIONS.some((name) => name === value),
    wanted: `one of ${CONFIGURATIONS.join(', ')}`,
  },
  /** The service that finds a customer's server by e-mail domain. Without it, the page's own origin is the server. */
  discoveryOrigin: {
    isValid: (value: string) => isOrigin(value) && isReachable(value),
    wanted: 'an https origin such as https://discovery.example',
  },
  errorReportAddress: {
    isValid: isReachable,
    wanted: 'the https address that the error-reporting service gives a project',
  },
  /** Error reports of this customer contain the e-mail addresses of the users. */
  errorReportCustomer: { isValid: isCustomerNumber, wanted: 'a customer number' },
  analyticsKey: { isValid: (value: string) => /^[0-9a-f]{32}$/i.test(value), wanted: '32 hexadecimal digits' },
  analyticsAddress: { isValid: isReachable, wanted: 'an https address' },
  /** The service that finds companies as suggestions for new customers. */
  mapOrigin: {
    isValid: (value: string) => isOrigin(value) && isReachable(value),
    wanted: 'an https origin such as https://maps.example',
  },
  mapKey: { isValid: isText, wanted: 'a text' },
  /** The public page of a map, which receives the address of a company as "q". */
  mapAddress: { isValid: isAddress, wanted: 'an address such as https://maps.example/search' },
  /** The start of the links that the phone app shares. */
  shareAddress: { isValid: isAddress, wanted: 'an address' },
  /** The page to which Microsoft redirects after the user has signed in to link a mailbox. */
  mailboxReturnAddress: { isValid: isAddress, wanted: 'an address' },
  faviconService: { isValid: isAddress, wanted: 'an address' },
  /** The help article about delivery notes that leave no backlogs. */
  backlogHelpAddress: { isValid: isAddress, wanted: 'an address' },
  /** The address for recommendations. The page asks satisfied users to write there, but only if it is set. */
  referralAddress: { isValid: (value: string) => /^[^\s@?&]+@[^\s@?&]+$/.test(value), wanted: 'an e-mail address' },
  /** Users of this customer can turn on the demo mode, which hides failed requests. */
  demoCustomer: { isValid: isCustomerNumber, wanted: 'a customer number' },
} satisfies Record<string, { isValid: (value: string) => boolean; wanted: string }>

type DeploymentSettings = { [name in keyof typeof settings]?: string }

/** The settings of this installation, read once from the host page. */
export const deployment: DeploymentSettings = readDeployment(document.getElementById('deployment')?.textContent)

export function readDeployment(json: string | null | undefined): DeploymentSettings {
  const complain = (problem: string) => console.error(`Deployment settings in the host page: ${problem}`)
  let given: Record<string, unknown>
  try {
    given = Object(JSON.parse(json || '{}'))
  } catch (error) {
    complain(`not readable, all of them are off. ${error}`)
    return {}
  }
  const isKnown = (name: string): name is keyof typeof settings => Object.hasOwn(settings, name)
  const valid: DeploymentSettings = {}
  for (const [name, value] of Object.entries(given)) {
    if (value === '') continue
    if (!isKnown(name)) complain(`"${name}" is unknown.`)
    else if (typeof value !== 'string' || !settings[name].isValid(value))
      complain(`"${name}" must be ${settings[name].wanted}; it is off.`)
    else valid[name] = value
  }
  return valid
}

/** An installer can also replace this text in the built script with the configuration name. */
const injectedName = '__INJECTED__TNW_CONFIGURATION__DO_NOT_CHANGE'

function getConfigurationName(): ConfigurationName {
  const name = deployment.configuration ?? injectedName
  // A regular expression, because a minifier would evaluate `startsWith` at build time.
  if (!/^__INJECTED/.test(name)) return name as ConfigurationName
  console.info('The configuration name was not injected. Falling back to "production".')
  return 'production'
}

/** Entities whose forms are complete. All other forms are marked as under construction and do not save. */
const finishedEntities: readonly (EntityType | 'file-settings')[] = [
  ...recordKindNames.filter((entity) => recordKinds[entity].isFinished),
  'contact',
  'timeTracking',
  'addressConnection',
  'file-settings',
]

export const appConfig = {
  configuration: getConfigurationName(),
  nativeShareBaseUrl: deployment.shareAddress,
  entities: Object.fromEntries(finishedEntities.map((entity) => [entity, true])) as Partial<Record<string, boolean>>,
}
