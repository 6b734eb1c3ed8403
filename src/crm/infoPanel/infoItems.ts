import type { FileDisplayItem } from '../../core/settings/catalogue.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'

export type InfoEntity = 'customer' | 'supplier' | 'project'

const partners = ['customer', 'supplier'] as const
const projects = ['project'] as const
const all = [...partners, ...projects] as const

/** All facts in their order and groups, each with the entities that have it. */
const groups: readonly Partial<Record<FileDisplayItem, readonly InfoEntity[]>>[] = [
  {
    contactOptions: partners,
    address: partners,
  },
  {
    number: all,
    kind: projects,
    projectDirectory: projects,
    parentProject: projects,
    status: projects,
    group: all,
    customerSupplier: projects,
    firstContact: partners,
    subscriptionContract: ['customer'],
    opportunities: ['customer'],
    internalProjectLeaders: projects,
    customerProjectLeaders: projects,
  },
  { payment: partners, openDuePositions: partners },
  { projectPeriod: projects, eventPeriod: projects, budget: projects, contactList: partners },
  { categories: all },
  { relations: partners },
  { note: all },
]

export const infoItemGroups = (entity: InfoEntity) =>
  groups
    .map((group) => (Object.keys(group) as FileDisplayItem[]).filter((item) => group[item]?.includes(entity)))
    .filter((items) => items.length > 0)

/** The facts that the user has chosen to see for an entity. */
export function useVisibleInfoItems(entity: InfoEntity) {
  const { value: shown } = useSetting(SettingsCatalogue.fileSettings(entity))
  return infoItemGroups(entity)
    .flat()
    .filter((item) => shown[item])
}
