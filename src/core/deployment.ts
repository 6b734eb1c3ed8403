import type { EntityType } from '../model/index.ts'

const CONFIGURATIONS = ['development', 'preview', 'staging', 'production'] as const
export type ConfigurationName = (typeof CONFIGURATIONS)[number]

const isAddress = (value: string) => /^https?:\/\/./.test(value) && URL.canParse(value)
const isOrigin = (value: string) => isAddress(value) && new URL(value).origin === value
const isCustomerNumber = (value: string) => /^\d+$/.test(value)
const isText = () => true

/** What an installer may set in the host page, and what each value must be. Nothing is built in: what is empty is off. */
const settings = {
  configuration: {
    isValid: (value: string) => CONFIGURATIONS.some((name) => name === value),
    wanted: `one of ${CONFIGURATIONS.join(', ')}`,
  },
  /** The service that finds a customer's server by his e-mail domain. Without it the page's own origin is the server. */
  discoveryOrigin: { isValid: isOrigin, wanted: 'an origin such as https://discovery.example' },
  errorReportAddress: { isValid: isAddress, wanted: 'the address that the error-reporting service gives a project' },
  /** The users of this one customer are named with their e-mail address in error reports. */
  errorReportCustomer: { isValid: isCustomerNumber, wanted: 'a customer number' },
  analyticsKey: { isValid: (value: string) => /^[0-9a-f]{32}$/i.test(value), wanted: '32 hexadecimal digits' },
  analyticsAddress: { isValid: isAddress, wanted: 'an address' },
  mapOrigin: { isValid: isOrigin, wanted: 'an origin such as https://maps.example' },
  mapKey: { isValid: isText, wanted: 'a text' },
  /** What links shared from the phone app begin with. */
  shareAddress: { isValid: isAddress, wanted: 'an address' },
  /** Where a Microsoft account comes back to when it was signed in to link its mailbox. */
  mailboxReturnAddress: { isValid: isAddress, wanted: 'an address' },
  faviconService: { isValid: isAddress, wanted: 'an address' },
  /** The article that explains why delivery notes written here leave no backlogs. */
  backlogHelpAddress: { isValid: isAddress, wanted: 'an address' },
  /** Users who are content are asked to write there; the page's own invitation shows only with it. */
  referralAddress: { isValid: (value: string) => /^[^\s@?&]+@[^\s@?&]+$/.test(value), wanted: 'an e-mail address' },
  /** The users of this one customer can switch on the demo mode, which hides failed requests. */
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

/** An installation may also put its name in place of this text in the built script. */
const injectedName = '__INJECTED__TNW_CONFIGURATION__DO_NOT_CHANGE'

function getConfigurationName(): ConfigurationName {
  const name = deployment.configuration ?? injectedName
  // A regular expression, because a minifier would work out `startsWith` before the text is replaced.
  if (!/^__INJECTED/.test(name)) return name as ConfigurationName
  console.error('The configuration name was not injected. Falling back to "production".')
  return 'production'
}

/** Entities whose forms are finished; the form of any other is marked as under construction and does not save. */
const finishedEntities = [
  'task',
  'note',
  'appointment',
  'callMemo',
  'eMail',
  'letter',
  'document',
  'ticket',
  'customer',
  'supplier',
  'contact',
  'project',
  'file-settings',
  'eMailTemplate',
  'textBuildingBlock',
  'eMailSignature',
  'timeTracking',
  'salesOpportunities',
  'deliveryNote',
  'article',
  'ra',
  'travelReceipts',
  'addressConnection',
  'inboundInvoice',
  'offer',
  'invoice',
  'order',
  'contract',
  'calculation',
  'demand',
  'inboundDeliveryNote',
] satisfies (EntityType | 'file-settings')[]

export const appConfig = {
  configuration: getConfigurationName(),
  nativeShareBaseUrl: deployment.shareAddress,
  entities: Object.fromEntries(finishedEntities.map((entity) => [entity, true])) as Partial<Record<string, boolean>>,
}
