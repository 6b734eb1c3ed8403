import type { DataFilter } from '../data/request.ts'

/** Parses the entity segment of an address. For documents it contains the class: "document(Vertrag)". */
export function parseListEntityType(segment: string): {
  entityType: string
  entityVariant: string | null
  prefilter: DataFilter | null
} {
  const [, entityType, variant] = /^(.+?)\((.*)\)$/.exec(segment) ?? []
  // The general document list shows documents without a class.
  const entityVariant = variant ?? (segment === 'document' ? '' : null)
  return {
    entityType: entityType ?? segment,
    entityVariant,
    prefilter: entityVariant === null ? null : [{ infoWindowName: { $eq: entityVariant } }],
  }
}
