// Creates the records of one tenant. The same options always create the same records.
import type { Files } from '../files.ts'
import type { Store } from '../store.ts'
import { seedAbsences } from './absences.ts'
import { seedActivities } from './activities.ts'
import { seedArticles } from './articles.ts'
import { seedBaseData } from './baseData.ts'
import { seedBirthdays } from './birthdays.ts'
import { seedCalendar } from './calendar.ts'
import { seedChoices } from './choices.ts'
import { seedDocuments } from './documents.ts'
import { seedHistory } from './history.ts'
import { kitFor, type SeedOptions } from './kit.ts'
import { seedLedgers } from './ledgers.ts'
import { seedMail } from './mail.ts'
import { seedMailboxes } from './mailboxes.ts'
import { seedNotifications } from './notifications.ts'
import { seedOpportunities } from './opportunities.ts'
import { seedPartners } from './partners.ts'
import { seedProjects } from './projects.ts'
import { seedReports } from './reports.ts'
import { seedSettings } from './settings.ts'
import { seedStamps } from './stamps.ts'
import { seedTemplates } from './templates.ts'
import { seedTenants } from './tenants.ts'
import { seedTickets } from './tickets.ts'
import { seedTrade } from './trade.ts'
import { seedTravel } from './travel.ts'
import { seedUsers } from './users.ts'

export function seed(store: Store, tenant: number, files: Files, options: SeedOptions) {
  const kit = kitFor(store, tenant, files, options)
  seedTenants(kit)
  seedBaseData(kit)
  seedChoices(kit)
  seedUsers(kit)
  seedPartners(kit)
  seedBirthdays(kit)
  seedProjects(kit)
  seedActivities(kit)
  seedDocuments(kit)
  seedTickets(kit)
  seedMail(kit)
  seedTemplates(kit)
  seedMailboxes(kit)
  seedOpportunities(kit)
  seedCalendar(kit)
  seedAbsences(kit)
  seedStamps(kit)
  seedTravel(kit)
  seedArticles(kit)
  seedTrade(kit)
  seedLedgers(kit, store)
  seedReports(kit)
  seedHistory(kit)
  seedNotifications(kit)
  seedSettings(kit, store)
}
