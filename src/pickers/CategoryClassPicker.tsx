import { use, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { DataFilter } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useWhenLoaded } from '../ui/lists/listNavigation.ts'
import type { TreeHandle, TreeNode } from '../ui/lists/TreeView.tsx'
import text from '../ui/look/text.module.css'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'
import { ChosenItems } from './ChosenItems.tsx'
import {
  type Category,
  type CategoryUse,
  type LoadedClasses,
  treeOf,
  useCategoryClasses,
  useProjectCategoryClasses,
} from './categoryClasses.ts'
import { ClosePickerContext, ConfirmedSearchContext, useTakeTyped } from './PickerPopover.tsx'
import { PickerSearchField } from './PickerSearchField.tsx'
import { PickerTree } from './PickerTree.tsx'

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
  meantFor?: CategoryUse
}

/** Picks categories of companies or contacts. */
export const CategoryClassPicker = ({ prefilter, meantFor, ...picker }: CategoryClassPickerProps) => (
  <CategoryPicker {...picker} {...useCategoryClasses(prefilter, meantFor)} />
)

/** Picks categories of projects. */
export const ProjectCategoryPicker = (picker: PickerProps) => (
  <CategoryPicker {...picker} {...useProjectCategoryClasses()} />
)

/** A tree of category classes with their categories. Search results are a flat list. */
function CategoryPicker({
  classes,
  onTryAgain,
  value = [],
  onChange,
  fullscreen,
  onClose,
}: PickerProps & LoadedClasses) {
  const t = useT()
  const [search, setSearch] = useState('')
  /** The search has led to a choice. Leaving the picker does not choose by it again. */
  const [isAnswered, setAnswered] = useState(false)
  const offered = useMemo(() => (classes ?? []).flatMap(({ categories }) => categories), [classes])
  const tree = search.trim() ? found(offered, search.trim().toLowerCase()) : treeOf(classes ?? [])
  const treeView = useRef<TreeHandle>(null)
  const searchField = useRef<HTMLInputElement>(null)

  const choose = (ids: readonly string[]) => {
    // Categories that are not offered here stay assigned to the record.
    const others = value.filter(({ id }) => !offered.some((category) => category.id === id))
    onChange?.([...others, ...offered].filter(({ id }) => ids.includes(String(id))))
  }
  const selected = value.map(({ id }) => String(id))

  const closePicker = use(ClosePickerContext)
  const confirmedSearch = use(ConfirmedSearchContext)
  const takeFound = () => {
    if (!tree.length)
      return confirmedSearch?.fail(search, t(onTryAgain ? 'LISTS_PAGES.FAILED' : 'PICKER.NO_RESULTS_FOUND'))
    treeView.current?.takeFound()
    closePicker()
  }
  const isLoading = !classes && !onTryAgain
  const [takeLater] = useWhenLoaded(isLoading, takeFound)
  /** Takes the typed text when the user goes on to another field. Returns whether there is one. */
  const take = () => {
    if (!search.trim() || isAnswered) return false
    if (isLoading) confirmedSearch?.confirm(search)
    takeLater()
    return true
  }
  useTakeTyped((how) => how === 'elsewhere' && take())
  return (
    <>
      <PickerSearchField
        ref={searchField}
        autoFocus
        value={search}
        onChange={(text) => {
          setSearch(text)
          setAnswered(false)
        }}
        onKeyDown={(event) => {
          treeView.current?.onSearchKey(event)
          if (event.key === 'Tab') flushSync(() => take() || closePicker())
        }}
        onBack={fullscreen ? onClose : undefined}
      />
      <ChosenItems
        items={value}
        keyOf={({ id }) => String(id)}
        labelOf={({ name, categoryClass }) => `${categoryClass.name} / ${name}`}
        onRemove={({ id }) => choose(selected.filter((other) => other !== String(id)))}
        searchField={searchField}
      />
      {onTryAgain && <FailedAlert onTryAgain={onTryAgain} />}
      <PickerTree
        ref={treeView}
        multiple
        selectable="leaf"
        data={tree}
        search={search}
        pending={!classes}
        selected={selected}
        onChange={(ids) => {
          setAnswered(true)
          choose([ids].flat())
        }}
        aria-label={t('COMMON.CATEGORIES')}
      />
    </>
  )
}

/** Finds categories by their own name, then by the name of their class. */
function found(categories: Category[], search: string): TreeNode[] {
  const isIn = (name: string) => name.toLowerCase().includes(search)
  const byName = categories.filter(({ name }) => isIn(name))
  const byClass = categories.filter(({ name, categoryClass }) => !isIn(name) && isIn(categoryClass.name))
  return [...byName, ...byClass].map(({ id, name, categoryClass }) => ({
    id: String(id),
    label: (
      <>
        {name} <span className={text.muted}>| {categoryClass.name}</span>
      </>
    ),
  }))
}
