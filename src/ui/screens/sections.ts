import type { TextKey } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'

/** Records that have pages of their own: the word in the address that these begin with, and what menus call them. */
export const sections = {
  customer: { segment: 'customers', title: 'NAVIGATION.CUSTOMER' },
  supplier: { segment: 'suppliers', title: 'NAVIGATION.SUPPLIER' },
  project: { segment: 'projects', title: 'NAVIGATION.PROJECT' },
} as const satisfies { [entity in EntityType]?: { segment: string; title: TextKey } }

export type SectionEntity = keyof typeof sections
export const sectionEntities = Object.keys(sections) as SectionEntity[]
export type Segment = (typeof sections)[SectionEntity]['segment']
