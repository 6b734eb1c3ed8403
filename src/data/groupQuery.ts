import type { EntityType } from '../model/index.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { buildListQuery, type DataFilter, translateFilters } from './request.ts'

/** A value of a group: the field that its records share, their number, or a sum. */
export interface GroupItem {
  alias: string
  value: string | null
  aggregationType: string | null
}

export interface GroupAnswer {
  groupBy: { totalCount: number; data: { data: GroupItem[] }[] }
}

/** Builds the server's query for groups and sums. */
export function groupQuery(entity: EntityType, groupKeyFields: object[], filter: DataFilter, operationName?: string) {
  const translated = translateFilters(filter, entity)
  return buildListQuery({
    untyped: true,
    entity: 'groupQueryResult',
    operationName,
    data: { totalCount: null, data: [{ data: [{ alias: null, value: null, aggregationType: null }] }] },
    vars: {
      query: {
        entityType: ObjectTypeByEntity[entity],
        groupKeyFields,
        filter: translated.length > 0 ? JSON.stringify(translated) : null,
      },
    },
  })
}
