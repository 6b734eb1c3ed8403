import type { EntityType } from '../model/index.ts'
import type { DataFilter } from './request.ts'

/** What lists leave out, whatever they are filtered by: the copies of an appointment for those who take part in it. */
export const baseFilters: Partial<Record<EntityType, DataFilter>> = { appointment: [{ parentId: { $eq: 0 } }] }
