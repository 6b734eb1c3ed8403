import type { EntityType } from '../model/index.ts'
import type { DataFilter } from './request.ts'

/**
 * Filters that always apply to lists. The server stores a copy of an appointment for each participant; lists show only
 * the original.
 */
export const baseFilters: Partial<Record<EntityType, DataFilter>> = { appointment: [{ parentId: { $eq: 0 } }] }
