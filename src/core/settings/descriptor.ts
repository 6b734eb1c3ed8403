import { invariant, reportProblem } from '../../lib/invariant.ts'
import type { SettingDocument } from '../database.ts'

/** Whose value it is: the user's own (in every tenant, or in one), or the whole company's (in every tenant, or in one). */
export type SettingScope = 'user' | 'tenant' | 'global' | 'global-tenant'

export interface SettingDescriptor<T> {
  /** Without the prefixes under which the server stores it. */
  name: string
  scope: SettingScope
  /** Counts when nothing valid is stored. */
  defaultValue: T
  /** Gives the value that a stored one stands for, or throws when it is none. */
  parseFn?: (stored: unknown) => T
}

export interface ParsedSetting {
  name: string
  scope: SettingScope
  value: unknown
}

export const SETTINGS_KEY_PREFIX = 'tnw2.'

/** Personal, and yet stored without a prefix: other programs of the company read them. */
const UNPREFIXED_USER_SETTINGS = [
  'WorkingDaySetting_CalendarDayStart',
  'WorkingDaySetting_CalendarDayEnd',
  'WorkingDaySetting_CalendarWorkDayStart',
  'WorkingDaySetting_CalendarWorkDayEnd',
  'MsTeamsAvailable',
]

export const settingTypeOf = (scope: SettingScope): SettingDocument['settingType'] =>
  scope.includes('global') ? 'GLOBAL' : 'PERSONAL'

/** The name under which the server stores a setting. */
export function buildSettingKey({ name, scope, tenant }: { name: string; scope: SettingScope; tenant: number }) {
  if (UNPREFIXED_USER_SETTINGS.includes(name)) {
    invariant(scope === 'user', 'Unprefixed personal settings must be used with scope "user"')
    return name
  }
  return { global: '', user: SETTINGS_KEY_PREFIX, tenant: tenantPrefix(tenant), 'global-tenant': tenantPrefix(tenant) }[
    scope
  ].concat(name)
}

const tenantPrefix = (tenant: number) => `${SETTINGS_KEY_PREFIX}t-${tenant}.`

/** What a stored setting means in this tenant; undefined when it belongs to another tenant or another program. */
export function parseStoredSetting(
  { name, settingType, value }: Pick<SettingDocument, 'name' | 'settingType' | 'value'>,
  { tenant }: { tenant: number },
): ParsedSetting | undefined {
  const parsed = (scope: SettingScope, prefix = '') => ({
    name: name.slice(prefix.length),
    scope,
    value: decodeSettingValue(value),
  })
  const prefix = tenantPrefix(tenant)
  switch (settingType) {
    case 'GLOBAL':
      if (name.startsWith(prefix)) return parsed('global-tenant', prefix)
      return name.startsWith(SETTINGS_KEY_PREFIX) ? undefined : parsed('global')
    case 'PERSONAL':
      if (UNPREFIXED_USER_SETTINGS.includes(name)) return parsed('user')
      if (name.startsWith(prefix)) return parsed('tenant', prefix)
      return name.startsWith(SETTINGS_KEY_PREFIX) ? parsed('user', SETTINGS_KEY_PREFIX) : undefined
    default:
      // One strange record must not keep all others from the screens.
      reportProblem(`Unknown setting type ${settingType}`)
      return undefined
  }
}

/** Options written by other programs are often bare words, such as True: they stay the text they are. */
function decodeSettingValue(text: string): unknown {
  if (text === '') return null
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
