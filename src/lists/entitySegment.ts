import type { EntityType } from '../model/index.ts'

export interface ListEntity {
  entityType: EntityType
  /** Of documents the name of their class, empty for those without one. */
  entityVariant: string | null
  /** What the list of this variant holds. */
  prefilter: { infoWindowName: { $eq: string } }[] | null
}

/** Reads the segment of an address that names an entity: "customer", or with a variant "document(Verträge)". */
export function parseListEntityType(segment: string): ListEntity {
  const [, entityType = segment, variant = segment === 'document' ? '' : null] = /^(.+?)\((.*)\)$/.exec(segment) ?? []
  return {
    entityType: entityType as EntityType,
    entityVariant: variant,
    prefilter: variant === null ? null : [{ infoWindowName: { $eq: variant } }],
  }
}
