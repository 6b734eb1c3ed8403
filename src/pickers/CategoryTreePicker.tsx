import { useMemo } from 'react'
import type { DataFilter } from '../data/request.ts'
import { sortedByName } from '../i18n/sorting.ts'
import { ChoiceTree } from './ChoiceTree.tsx'
import {
  type Category,
  type LoadedClasses,
  treeOf,
  useCategoryClasses,
  useProjectCategoryClasses,
} from './categoryClasses.ts'

interface Props {
  value?: Category[] | null
  onChange?: (categories: Category[]) => void
}

/** The categories of projects. Choosing a class chooses all its categories. */
export const ProjectCategoriesPicker = (props: Props) => <CategoryTree {...props} {...useProjectCategoryClasses()} />

/** The categories of customers or suppliers. Their forms offer the same ones. */
export const CompanyCategoriesPicker = ({ prefilter, ...props }: Props & { prefilter: DataFilter }) => (
  <CategoryTree {...props} {...useCategoryClasses(prefilter, 'company')} />
)

function CategoryTree({ classes, onTryAgain, value, onChange }: Props & LoadedClasses) {
  const { tree, categories } = useMemo(() => {
    const sorted = sortedByName([...(classes ?? [])], ({ name }) => name)
    return { tree: treeOf(sorted), categories: sorted.flatMap((kind) => kind.categories) }
  }, [classes])
  return (
    <ChoiceTree
      tree={tree}
      items={categories}
      pending={!classes}
      onTryAgain={onTryAgain}
      value={value}
      onChange={(chosen) => onChange?.(chosen)}
    />
  )
}
