import { useMemo } from 'react'
import type { DataFilter } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { sortedByName } from '../i18n/sorting.ts'
import { ChoiceTree } from './ChoiceTree.tsx'
import { type Category, type CategoryClass, treeOf, useCategoryClasses } from './categoryClasses.ts'

interface Props {
  value?: Category[] | null
  onChange?: (categories: Category[]) => void
  /** Keeps the popover open for further choices. */
  multiple?: true
}

/** The categories of projects. Choosing a class chooses all its categories. */
export function ProjectCategoriesPicker(props: Props) {
  const { data, pending } = useDataProvider(
    { entity: 'projectCategoryClass', data: { id: null, name: null, categoryList: [{ id: null, name: null }] } },
    false,
    WHOLE_LIST,
  )
  const classes = useMemo(
    () =>
      data.flatMap((kind): CategoryClass | [] => {
        const { id, name, categoryList } = kind ?? {}
        const categories = (categoryList ?? []).map((category) => ({ ...category, categoryClass: { name: name! } }))
        return categories.length > 0 ? { id: id!, name: name!, categories } : []
      }),
    [data],
  )
  return <CategoryTree {...props} classes={classes} pending={pending && !data.length} />
}

/** The same for customers or suppliers: those that their forms offer. */
export function CompanyCategoriesPicker({ prefilter, ...props }: Props & { prefilter: DataFilter }) {
  const classes = useCategoryClasses(prefilter, 'company')
  return <CategoryTree {...props} classes={classes} />
}

function CategoryTree({
  classes,
  pending,
  value,
  onChange,
}: Props & { classes: readonly CategoryClass[]; pending?: boolean }) {
  const { tree, categories } = useMemo(() => {
    const sorted = sortedByName([...classes], ({ name }) => name)
    return { tree: treeOf(sorted), categories: sorted.flatMap((kind) => kind.categories) }
  }, [classes])
  return (
    <ChoiceTree
      tree={tree}
      items={categories}
      pending={pending}
      value={value}
      onChange={(chosen) => onChange?.(chosen)}
    />
  )
}
