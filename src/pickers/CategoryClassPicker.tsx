import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useMemo, useRef, useState } from 'react'
import { translateFilters } from '../data/fieldPaths.ts'
import type { DataFilter } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import type { TreeHandle, TreeNode } from '../ui/lists/TreeView.tsx'
import text from '../ui/look/text.module.css'
import { ChosenItems } from './ChosenItems.tsx'
import { PickerSearchField } from './PickerSearchField.tsx'
import { PickerTree } from './PickerTree.tsx'

export interface Category {
  id: number
  name: string
  categoryClass: { name: string }
}

interface PickerProps {
  value?: readonly Category[]
  onChange?: (categories: Category[]) => void
  /** Keeps the popover open for further choices. */
  multiple?: true
  fullscreen?: boolean
  onClose?: () => void
}

interface CategoryClassPickerProps extends PickerProps {
  /** Limits the offered classes. */
  prefilter?: DataFilter
  /** Only offers categories for companies or for contacts. */
  meantFor?: 'company' | 'contact'
}

/** Picks categories of companies or contacts. */
export const CategoryClassPicker = ({ prefilter, meantFor, ...picker }: CategoryClassPickerProps) => (
  <CategoryPicker {...picker} classes={useCategoryClasses(prefilter, meantFor)} />
)

/** Picks categories of projects. */
export const ProjectCategoryPicker = (picker: PickerProps) => (
  <CategoryPicker {...picker} classes={useProjectCategoryClasses()} />
)

interface Props extends PickerProps {
  /** Undefined until they are loaded. */
  classes: CategoryClass[] | undefined
}

/** A tree of category classes with their categories. Search results are a flat list. */
function CategoryPicker({ classes, value = [], onChange, fullscreen, onClose }: Props) {
  const t = useT()
  const [search, setSearch] = useState('')
  const offered = useMemo(() => (classes ?? []).flatMap(({ categories }) => categories), [classes])
  const tree = search.trim() ? found(offered, search.trim().toLowerCase()) : treeOf(classes ?? [])
  const treeView = useRef<TreeHandle>(null)

  const choose = (ids: readonly string[]) => {
    // Categories that are not offered here stay assigned to the record.
    const others = value.filter(({ id }) => !offered.some((category) => category.id === id))
    onChange?.([...others, ...offered].filter(({ id }) => ids.includes(String(id))))
  }
  const selected = value.map(({ id }) => String(id))
  return (
    <>
      <ChosenItems
        items={value}
        keyOf={({ id }) => String(id)}
        labelOf={({ name, categoryClass }) => `${categoryClass.name} / ${name}`}
        onRemove={({ id }) => choose(selected.filter((other) => other !== String(id)))}
      />
      <PickerSearchField
        autoFocus
        value={search}
        onChange={setSearch}
        onKeyDown={(event) => treeView.current?.onSearchKey(event)}
        onBack={fullscreen ? onClose : undefined}
      />
      <PickerTree
        ref={treeView}
        multiple
        selectable="leaf"
        data={tree}
        search={search}
        pending={!classes}
        selected={selected}
        onChange={(ids) => choose([ids].flat())}
        aria-label={t('COMMON.CATEGORIES')}
      />
    </>
  )
}

interface CategoryClass {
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

function useCategoryClasses(prefilter?: DataFilter, meantFor?: CategoryClassPickerProps['meantFor']) {
  const { data } = useQuery<{ classes: { data: LoadedClass[] } }>(GET_CATEGORY_CLASSES, {
    variables: {
      querySize: 9999,
      filter: prefilter && JSON.stringify(translateFilters(prefilter, 'categoryClass')),
      companyCategories: meantFor === 'company' || undefined,
      contactCategories: meantFor === 'contact' || undefined,
    },
  })
  return useMemo(() => data && withCategories(data.classes.data), [data])
}

function useProjectCategoryClasses() {
  const { data, pending } = useDataProvider(
    { entity: 'projectCategoryClass', data: { id: null, name: null, categoryList: [{ id: null, name: null }] } },
    false,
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

const treeOf = (classes: CategoryClass[]): TreeNode[] =>
  classes.map(({ id, name, categories }) => ({
    // Prefixed, because classes and categories can have the same id.
    id: `class ${id}`,
    label: name,
    children: categories
      .map((category) => ({ id: String(category.id), label: category.name }))
      .sort((a, b) => (a.label < b.label ? -1 : 1)),
  }))

const found = (categories: Category[], search: string): TreeNode[] =>
  categories
    .filter(({ name }) => name.toLowerCase().includes(search))
    .map(({ id, name, categoryClass }) => ({
      id: String(id),
      label: (
        <>
          {name} <span className={text.muted}>| {categoryClass.name}</span>
        </>
      ),
    }))
