import type { EntityType } from '../model/index.ts'

/** Where a signed-in user begins. */
export const startPath = '/customers'

/** Entities that have pages of their own, and the segment these begin with. */
const filePages: Partial<Record<EntityType, string>> = { customer: 'customers', supplier: 'suppliers' }

/** Where a record is shown; undefined when nothing shows it yet. */
export function recordPath(entity: EntityType, id: number | string) {
  const segment = filePages[entity]
  return segment && `/${segment}/${id}`
}
