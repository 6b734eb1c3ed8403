import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { useAskAgain } from '../data/events.tsx'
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

export interface LoadedClasses {
  /** Undefined until they are loaded. */
  classes: CategoryClass[] | undefined
  /** Set if they could not be loaded. */
  onTryAgain: (() => unknown) | undefined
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

/** The classes with the categories that can be assigned to companies or contacts. */
export function useCategoryClasses(prefilter?: DataFilter, meantFor?: CategoryUse): LoadedClasses {
  const answer = useQuery<{ classes: { data: LoadedClass[] } }>(GET_CATEGORY_CLASSES, {
    context: { background: true },
    variables: {
      querySize: 9999,
      filter: prefilter && JSON.stringify(translateFilters(prefilter, 'categoryClass')),
      companyCategories: meantFor === 'company' || undefined,
      contactCategories: meantFor === 'contact' || undefined,
    },
  })
  useAskAgain(answer)
  const { data, error, refetch } = answer
  const classes = useMemo(() => data && withCategories(data.classes.data), [data])
  return { classes, onTryAgain: error && refetch }
}

/** The same for projects. */
export function useProjectCategoryClasses(): LoadedClasses {
  const { data, pending, failed, refetch } = useDataProvider(
    { entity: 'projectCategoryClass', data: { id: null, name: null, categoryList: [{ id: null, name: null }] } },
    WHOLE_LIST,
  )
  const isLoaded = data.length > 0 || !(pending || failed)
  const classes = useMemo(() => (isLoaded ? withCategories(data as LoadedClass[]) : undefined), [data, isLoaded])
  return { classes, onTryAgain: failed ? refetch : undefined }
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
