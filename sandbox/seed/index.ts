// The records of one tenant. The same options give the same records on every run.
import type { Store } from '../store.ts'
import { seedActivities } from './activities.ts'
import { seedBaseData } from './baseData.ts'
import { kitFor, type SeedOptions } from './kit.ts'
import { seedNotifications } from './notifications.ts'
import { seedPartners } from './partners.ts'
import { seedSettings } from './settings.ts'
import { seedTenants } from './tenants.ts'
import { seedUsers } from './users.ts'

export function seed(store: Store, tenant: number, options: SeedOptions) {
  const kit = kitFor(store, tenant, options)
  seedTenants(kit)
  seedBaseData(kit)
  seedUsers(kit)
  const partner = seedPartners(kit)
  seedActivities(kit, partner)
  seedNotifications(kit)
  seedSettings(kit, store)
}
