import type { DataFilter } from '../data/request.ts'

/** The entity segment of an address: an entity's key, for documents with the name of their class: "document(Vertrag)". */
export function parseListEntityType(segment: string): {
  entityType: string
  entityVariant: string | null
  prefilter: DataFilter | null
} {
  const [, entityType, variant] = /^(.+?)\((.*)\)$/.exec(segment) ?? []
  // The plain document list shows the documents that have no class.
  const entityVariant = variant ?? (segment === 'document' ? '' : null)
  return {
    entityType: entityType ?? segment,
    entityVariant,
    prefilter: entityVariant === null ? null : [{ infoWindowName: { $eq: entityVariant } }],
  }
}
