import type { TextKey } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'

/** Records with their own pages: the first segment of their address and their name in menus. */
export const sections = {
  customer: { segment: 'customers', title: 'NAVIGATION.CUSTOMER' },
  supplier: { segment: 'suppliers', title: 'NAVIGATION.SUPPLIER' },
  project: { segment: 'projects', title: 'NAVIGATION.PROJECT' },
} as const satisfies { [entity in EntityType]?: { segment: string; title: TextKey } }

export type SectionEntity = keyof typeof sections
export const sectionEntities = Object.keys(sections) as SectionEntity[]
export type Segment = (typeof sections)[SectionEntity]['segment']
