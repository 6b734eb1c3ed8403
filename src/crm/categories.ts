import { listChanges } from '../masks/lists.ts'

/** A category of a record, as forms hold it. */
export interface CategoryAssignment {
  categoryId: number
  categoryName: string
  categoryKindName: string
}

/** Which categories a save adds and takes away. */
export function categoryChanges(now?: CategoryAssignment[] | null, stored?: CategoryAssignment[] | null) {
  const changes = listChanges(now, stored, 'categoryId')
  return (
    changes && { add: changes.changed.map(({ categoryId }) => ({ categoryCode: categoryId })), remove: changes.removed }
  )
}
