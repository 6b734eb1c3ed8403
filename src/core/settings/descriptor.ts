import { invariant, reportProblem } from '../../lib/invariant.ts'
import type { SettingDocument } from '../database.ts'

/**
 * Whom a value belongs to: the user ("user" in all tenants, "tenant" in one) or the company ("global" in all,
 * "global-tenant" in one).
 */
export type SettingScope = 'user' | 'tenant' | 'global' | 'global-tenant'

export interface SettingDescriptor<T> {
  /** The name without the prefixes that the server stores. */
  name: string
  scope: SettingScope
  /** Applies when no valid value is stored. */
  defaultValue: T
  /** Converts a stored value. Throws when it is invalid. */
  parseFn?: (stored: unknown) => T
}

export interface ParsedSetting {
  name: string
  scope: SettingScope
  value: unknown
}

export const SETTINGS_KEY_PREFIX = 'tnw2.'

/** Personal settings that are stored without a prefix, because other programs of the company read them. */
const UNPREFIXED_USER_SETTINGS = [
  'WorkingDaySetting_CalendarDayStart',
  'WorkingDaySetting_CalendarDayEnd',
  'WorkingDaySetting_CalendarWorkDayStart',
  'WorkingDaySetting_CalendarWorkDayEnd',
  'MsTeamsAvailable',
]

export const settingTypeOf = (scope: SettingScope): SettingDocument['settingType'] =>
  scope.includes('global') ? 'GLOBAL' : 'PERSONAL'

/** Returns the name under which the server stores a setting. */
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

/** Parses a stored setting. Undefined when it belongs to another tenant or another program. */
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
      // One unknown record must not stop the others from loading.
      reportProblem(`Unknown setting type ${settingType}`)
      return undefined
  }
}

/** Other programs often store plain words such as True. They stay texts. */
function decodeSettingValue(text: string): unknown {
  if (text === '') return null
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
