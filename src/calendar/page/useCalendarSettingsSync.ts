/*
 * Tells the calendar when its settings can be used. If the general replication is done, that is at
 * once; otherwise the calendar's settings are fetched for the active tenant and handed to the
 * settings store. Whichever finishes first sets the flag, and it never goes back to false.
 */
import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { useReplicationState } from '../../core/replicationState.tsx'
import { buildSettingKey, parseStoredSetting } from '../../core/settings/descriptor.ts'
import { useSettingsContext } from '../../core/settings/SettingsProvider.tsx'
import { useTenant } from '../../core/tenant.tsx'

/**
 * On the first visit in a browser, the user's settings may still be loading. This requests those of the calendar
 * separately.
 */
export function useCalendarSettingsSync() {
  const { isReady: isReplicated } = useReplicationState('settings')
  const { activeTenant } = useTenant()
  const store = useSettingsContext()
  const client = useApolloClient()
  const [isReady, setIsReady] = useState(isReplicated)
  // Set while rendering, so React repeats the render at once. The check on the flag prevents an
  // endless loop.
  if (isReplicated && !isReady) setIsReady(true)

  useEffect(() => {
    // Without a tenant there is no key to ask for. The effect runs again when the tenant is known.
    if (isReady || activeTenant === null) return
    const tenant = { tenant: activeTenant }
    const filterPrefix = buildSettingKey({ name: 'calendar', scope: 'tenant', ...tenant })
    const fetched = client
      .query<{ getSettings: Parameters<typeof parseStoredSetting>[0][] }>({
        query: SETTINGS,
        variables: { filterPrefix },
        fetchPolicy: 'no-cache',
      })
      .then(({ data }) => (data?.getSettings ?? []).map((setting) => parseStoredSetting(setting, tenant)))
    // The store receives the promise itself, not its result.
    store
      .syncSettings(fetched)
      // The calendar then starts with its defaults. The failure has been logged.
      .catch(() => {})
      .finally(() => setIsReady(true))
  }, [isReady, activeTenant, client, store])
  return { isReady }
}

const SETTINGS = gql`
  query ReplicateSettings($filterPrefix: String, $syncDate: DateTime) {
    getSettings(filterPrefix: $filterPrefix, syncDate: $syncDate) {
      name
      value
      settingType
      updateTime
      insertTime
    }
  }
`
