/** A category of a record, as forms hold it. */
export interface CategoryAssignment {
  categoryId: number
  categoryName: string
  categoryKindName: string
}

/** Which categories a save adds and takes away. */
export function categoryChanges(now?: CategoryAssignment[] | null, stored?: CategoryAssignment[] | null) {
  const without = (list: CategoryAssignment[], others?: CategoryAssignment[] | null) =>
    list.map(({ categoryId }) => categoryId).filter((id) => !others?.some(({ categoryId }) => categoryId === id))
  return {
    add: now && without(now, stored).map((categoryCode) => ({ categoryCode })),
    remove: stored ? without(stored, now) : undefined,
  }
}
