import { type KeyboardEvent, useMemo, useRef, useState } from 'react'
import type { DataFilter } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import type { TreeNode } from '../ui/lists/TreeView.tsx'
import text from '../ui/look/text.module.css'
import { ChosenItems } from './ChosenItems.tsx'
import { type Category, type CategoryUse, treeOf, useCategoryClasses } from './categoryClasses.ts'
import { PickerSearchField } from './PickerSearchField.tsx'
import { focusTree, PickerTree } from './PickerTree.tsx'

interface Props {
  value?: readonly Category[]
  onChange?: (categories: Category[]) => void
  /** Limits the offered classes. */
  prefilter?: DataFilter
  /** Only offers categories for companies or for contacts. */
  meantFor?: CategoryUse
  /** Keeps the popover open for further choices. */
  multiple?: true
  fullscreen?: boolean
  onClose?: () => void
}

/** A tree of category classes with their categories. Search results are a flat list. */
export function CategoryClassPicker({ value = [], onChange, prefilter, meantFor, fullscreen, onClose }: Props) {
  const t = useT()
  const [search, setSearch] = useState('')
  const classes = useCategoryClasses(prefilter, meantFor)
  const offered = useMemo(() => classes.flatMap(({ categories }) => categories), [classes])
  const tree = search.trim() ? found(offered, search.trim().toLowerCase()) : treeOf(classes)
  const box = useRef<HTMLDivElement>(null)

  const choose = (ids: readonly string[]) => {
    // Categories that are not offered here stay assigned to the record.
    const others = value.filter(({ id }) => !offered.some((category) => category.id === id))
    onChange?.([...others, ...offered].filter(({ id }) => ids.includes(String(id))))
  }
  const selected = value.map(({ id }) => String(id))
  const enterTree = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown') return
    event.preventDefault()
    focusTree(box.current)
  }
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
        placeholder={t('PICKER.SEARCH.DEFAULT')}
        value={search}
        onChange={setSearch}
        onKeyDown={enterTree}
        onBack={fullscreen ? onClose : undefined}
      />
      <PickerTree
        ref={box}
        multiple
        selectable="leaf"
        data={tree}
        selected={selected}
        onChange={(ids) => choose([ids].flat())}
        aria-label={t('COMMON.CATEGORIES')}
      />
    </>
  )
}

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
