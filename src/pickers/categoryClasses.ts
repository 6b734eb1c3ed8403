import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { type DataFilter, translateFilters } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { sortedByName } from '../i18n/sorting.ts'
import type { TreeNode } from '../ui/lists/TreeView.tsx'

export interface Category {
  id: number
  name: string
  categoryClass: { name: string }
}

/** What a category can be assigned to. */
export type CategoryUse = 'company' | 'contact'

const offered = { hide: { $eq: false } } as const
/** Filters the classes with categories for customers or suppliers. */
export const companyCategories = {
  customer: [offered, { isFirmCategory: { $eq: true } }, { isCustomerCategory: { $eq: true } }],
  supplier: [offered, { isFirmCategory: { $eq: true } }, { isSupplierCategory: { $eq: true } }],
} as const

/** Filters the classes with categories for contacts of customers or suppliers. */
export const personCategories = {
  customer: [offered, { isPersonCategory: { $eq: true } }, { isCustomerCategory: { $eq: true } }],
  supplier: [offered, { isPersonCategory: { $eq: true } }, { isSupplierCategory: { $eq: true } }],
} as const

export interface CategoryClass {
  id: number
  name: string
  categories: Category[]
}

interface LoadedClass {
  id: number
  name: string
  categoryList: { id: number; name: string; hide?: boolean }[] | null
}

const GET_CATEGORY_CLASSES = gql`
  query GetCategoryClasses(
    $querySize: Int
    $filter: String
    $companyCategories: Boolean
    $contactCategories: Boolean
  ) {
    classes: getKategorieKlassen(querySize: $querySize, filter: $filter) {
      data {
        id: code
        name
        categoryList: verteiler(companyCategories: $companyCategories, contactCategories: $contactCategories) {
          id: code
          name
          hide
        }
      }
    }
  }
`

/** The classes with the categories that can be assigned to companies or contacts, once they are loaded. */
export function useCategoryClasses(prefilter?: DataFilter, meantFor?: CategoryUse) {
  const { data, error } = useQuery<{ classes: { data: LoadedClass[] } }>(GET_CATEGORY_CLASSES, {
    variables: {
      querySize: 9999,
      filter: prefilter && JSON.stringify(translateFilters(prefilter, 'categoryClass')),
      companyCategories: meantFor === 'company' || undefined,
      contactCategories: meantFor === 'contact' || undefined,
    },
  })
  return useMemo(() => (data || error ? withCategories(data?.classes.data ?? []) : undefined), [data, error])
}

/** The same for projects. */
export function useProjectCategoryClasses() {
  const { data, pending } = useDataProvider(
    { entity: 'projectCategoryClass', data: { id: null, name: null, categoryList: [{ id: null, name: null }] } },
    WHOLE_LIST,
  )
  const isLoaded = data.length > 0 || !pending
  return useMemo(() => (isLoaded ? withCategories(data as LoadedClass[]) : undefined), [data, isLoaded])
}

/** Leaves out hidden categories, and classes without any others. */
const withCategories = (classes: readonly LoadedClass[]) =>
  classes.flatMap(({ id, name, categoryList }): CategoryClass[] => {
    const categories = (categoryList ?? [])
      .filter(({ hide }) => !hide)
      .map((category) => ({ id: category.id, name: category.name, categoryClass: { name } }))
    return categories.length ? [{ id, name, categories }] : []
  })

export const treeOf = (classes: CategoryClass[]): TreeNode[] =>
  classes.map(({ id, name, categories }) => ({
    // Prefixed, because classes and categories can have the same id.
    id: `class ${id}`,
    label: name,
    children: sortedByName(categories, (category) => category.name).map((category) => ({
      id: String(category.id),
      label: category.name,
    })),
  }))
