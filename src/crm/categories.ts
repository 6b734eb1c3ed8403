import { listChanges } from '../masks/record/recordLists.ts'
import type { Category } from '../pickers/categoryClasses.ts'

export const categoryFields = {
  categoryAssignmentList: [{ id: null, categoryId: null, categoryName: null, categoryKindName: null }],
} as const

/** A category in the values of a form. */
export interface CategoryAssignment {
  categoryId: number
  categoryName: string
  categoryKindName: string
}

/** Converts a record's categories to the picker's format. */
export const categoriesOf = (assignments: readonly CategoryAssignment[]) =>
  assignments.map(
    ({ categoryId, categoryName, categoryKindName }): Category => ({
      id: categoryId,
      name: categoryName,
      categoryClass: { name: categoryKindName },
    }),
  )

/**
 * Converts picked categories to the form's format. Already assigned ones stay the same object, so that only new ones
 * count as changed.
 */
export const assignmentsOf = (chosen: readonly Category[], before: readonly CategoryAssignment[]) =>
  chosen.map(
    ({ id, name, categoryClass }): CategoryAssignment =>
      before.find(({ categoryId }) => categoryId === id) ?? {
        categoryId: id,
        categoryName: name,
        categoryKindName: categoryClass.name,
      },
  )

/** The categories to add and remove when saving. */
export function categoryChanges(now?: CategoryAssignment[] | null, stored?: CategoryAssignment[] | null) {
  const changes = listChanges(now, stored, 'categoryId')
  return (
    changes && { add: changes.changed.map(({ categoryId }) => ({ categoryCode: categoryId })), remove: changes.removed }
  )
}
