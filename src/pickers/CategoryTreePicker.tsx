import { useMemo } from 'react'
import type { DataFilter } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import { sortedByName } from '../i18n/sorting.ts'
import { ChoiceTree } from './ChoiceTree.tsx'

interface Item {
  id: number
  name: string
}
/** Includes the name of its class, which labels show. */
type Category = Item & { categoryClass: { name: string } }

interface Props {
  value?: Category[] | null
  onChange?: (categories: Category[]) => void
  entity?: 'categoryClass' | 'projectCategoryClass'
  /** Limits the offered classes. */
  filter?: DataFilter
}

const nameOf = ({ name }: Item) => name

/** A tree of category classes with their categories. Choosing a class chooses all its categories. */
export function CategoryTreePicker({ value, onChange, entity = 'categoryClass', filter }: Props) {
  const { data, pending } = useDataProvider(
    {
      untyped: true,
      entity,
      data: { id: null, name: null, categoryList: [{ id: null, name: null }] },
      filter,
    },
    false,
    WHOLE_LIST,
  )
  const { tree, categories } = useMemo(() => {
    const all = data as (Item & { categoryList: Item[] | null })[]
    const classes = sortedByName(
      all.filter((kind) => kind?.categoryList?.length),
      nameOf,
    )
    return {
      categories: classes.flatMap(({ name, categoryList }) =>
        categoryList!.map((category): Category => ({ ...category, categoryClass: { name } })),
      ),
      tree: classes.map(({ id, name, categoryList }) => ({
        // Prefixed, because classes and categories can have the same id.
        id: `class ${id}`,
        label: name,
        children: sortedByName(categoryList!, nameOf).map((category) => ({
          id: String(category.id),
          label: category.name,
        })),
      })),
    }
  }, [data])
  return (
    <ChoiceTree
      tree={tree}
      items={categories}
      pending={pending && !data.length}
      value={value}
      onChange={(chosen) => onChange?.(chosen)}
    />
  )
}
