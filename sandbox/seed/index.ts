// The records of one tenant. The same options give the same records on every run.
import type { Store } from '../store.ts'
import { seedActivities } from './activities.ts'
import { seedBaseData } from './baseData.ts'
import { kitFor, type SeedOptions } from './kit.ts'
import { seedNotifications } from './notifications.ts'
import { seedPartners } from './partners.ts'
import { seedSettings } from './settings.ts'
import { seedUsers } from './users.ts'

export function seed(store: Store, tenant: number, options: SeedOptions) {
  const kit = kitFor(store, tenant, options)
  kit.put('tenant', [
    { code: 1, name: 'Musterwerk GmbH', staat: 'DE', ort: 'Hannover', pLZ: '30159' },
    { code: 2, name: 'Musterwerk Service GmbH', staat: 'DE', ort: 'Kassel', pLZ: '34117' },
  ])
  seedBaseData(kit)
  seedUsers(kit)
  const partner = seedPartners(kit)
  seedActivities(kit, partner)
  seedNotifications(kit)
  seedSettings(kit, store)
}
