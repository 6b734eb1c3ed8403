import { listChanges } from '../masks/record/lists.ts'
import type { Category } from '../pickers/CategoryClassPicker.tsx'

const offered = { hide: { $eq: false } } as const
/** The classes whose categories are meant for customers, and for suppliers. */
export const companyCategories = {
  customer: [offered, { isFirmCategory: { $eq: true } }, { isCustomerCategory: { $eq: true } }],
  supplier: [offered, { isFirmCategory: { $eq: true } }, { isSupplierCategory: { $eq: true } }],
} as const

/** The same for the people there. */
export const personCategories = {
  customer: [offered, { isPersonCategory: { $eq: true } }, { isCustomerCategory: { $eq: true } }],
  supplier: [offered, { isPersonCategory: { $eq: true } }, { isSupplierCategory: { $eq: true } }],
} as const

/** The categories of a record, as forms and panels load them. */
export const categoryFields = {
  categoryAssignmentList: [{ id: null, categoryId: null, categoryName: null, categoryKindName: null }],
} as const

/** A category of a record, as forms hold it. */
export interface CategoryAssignment {
  categoryId: number
  categoryName: string
  categoryKindName: string
}

/** The categories of a record as pickers know them. */
export const categoriesOf = (assignments: readonly CategoryAssignment[]) =>
  assignments.map(
    ({ categoryId, categoryName, categoryKindName }): Category => ({
      id: categoryId,
      name: categoryName,
      categoryClass: { name: categoryKindName },
    }),
  )

/** The chosen categories as a form holds them. Those that the record had stay as they were: only the others are news. */
export const assignmentsOf = (chosen: readonly Category[], before: readonly CategoryAssignment[]) =>
  chosen.map(
    ({ id, name, categoryClass }): CategoryAssignment =>
      before.find(({ categoryId }) => categoryId === id) ?? {
        categoryId: id,
        categoryName: name,
        categoryKindName: categoryClass.name,
      },
  )

/** Which categories a save adds and takes away. */
export function categoryChanges(now?: CategoryAssignment[] | null, stored?: CategoryAssignment[] | null) {
  const changes = listChanges(now, stored, 'categoryId')
  return (
    changes && { add: changes.changed.map(({ categoryId }) => ({ categoryCode: categoryId })), remove: changes.removed }
  )
}
