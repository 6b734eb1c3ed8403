import { useState } from 'react'
import type { DataFilter } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import { TreeView } from '../ui/TreeView.tsx'
import css from './GroupPicker.module.css'
import { PickerSearchField } from './PickerSearchField.tsx'

export interface Category {
  id: number
  name: string
  categoryClass: { name: string }
}

interface Props {
  /** Categories by their id. */
  value?: { id: number }[]
  onChange?: (categories: Category[]) => void
  /** Which classes are offered. */
  prefilter?: DataFilter
  /** The popover stays open for further choices. */
  multiple?: true
}

/** Categories under their classes; a search lists them without. */
export function CategoryClassPicker({ value = [], onChange, prefilter }: Props) {
  const t = useT()
  const [search, setSearch] = useState('')
  const { data } = useDataProvider({
    operationName: 'GetCategoryClasses',
    untyped: true,
    entity: 'categoryClass',
    data: { id: null, name: null, categoryList: [{ id: null, name: null, hide: null }] },
    filter: prefilter,
  })
  const classes = data.flatMap((kind) => {
    const categories = (kind?.categoryList ?? []).filter(({ hide }: { hide: boolean }) => !hide)
    return categories.length ? [{ ...kind, categories }] : []
  }) as { id: number; name: string; categories: Category[] }[]
  const all = classes.flatMap(({ name, categories }) =>
    categories.map((category) => ({ ...category, categoryClass: { name } })),
  )

  const text = search.trim().toLowerCase()
  const tree = text
    ? all
        .filter(({ name }) => name.toLowerCase().includes(text))
        .map(({ id, name, categoryClass }) => ({ id: String(id), label: `${name} | ${categoryClass.name}` }))
    : classes.map(({ id, name, categories }) => ({
        id: `class ${id}`,
        label: name,
        children: categories
          .map((category) => ({ id: String(category.id), label: category.name }))
          .sort((a, b) => (a.label < b.label ? -1 : 1)),
      }))
  return (
    <>
      <PickerSearchField autoFocus placeholder={t('PICKER.SEARCH.DEFAULT')} value={search} onChange={setSearch} />
      <div className={css.tree}>
        <TreeView
          multiple
          selectable="leaf"
          data={tree}
          selected={value.map(({ id }) => String(id))}
          onChange={(ids) => onChange?.(all.filter(({ id }) => ids.includes(String(id))))}
        />
      </div>
    </>
  )
}
