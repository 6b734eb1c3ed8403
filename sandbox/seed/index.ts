// The records of one tenant. The same options give the same records on every run.
import type { Files } from '../files.ts'
import type { Store } from '../store.ts'
import { seedActivities } from './activities.ts'
import { seedBaseData } from './baseData.ts'
import { seedChoices } from './choices.ts'
import { seedDocuments } from './documents.ts'
import { kitFor, type SeedOptions } from './kit.ts'
import { seedNotifications } from './notifications.ts'
import { seedPartners } from './partners.ts'
import { seedProjects } from './projects.ts'
import { seedSales } from './sales.ts'
import { seedSettings } from './settings.ts'
import { seedTenants } from './tenants.ts'
import { seedUsers } from './users.ts'

export function seed(store: Store, tenant: number, files: Files, options: SeedOptions) {
  const kit = kitFor(store, tenant, files, options)
  seedTenants(kit)
  seedBaseData(kit)
  seedChoices(kit)
  seedUsers(kit)
  seedPartners(kit)
  seedProjects(kit)
  seedActivities(kit)
  seedDocuments(kit)
  seedSales(kit)
  seedNotifications(kit)
  seedSettings(kit, store)
}
