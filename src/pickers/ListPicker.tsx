import {
  type KeyboardEvent,
  type Ref,
  useEffect,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useListRef } from 'react-window'
import type { AnyRecord, AnyRequest } from '../data/request.ts'
import { type SearchHistoryEntity, searchHistoryEntities, useSearchHistory } from '../data/searchHistory.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { ChosenItems } from './ChosenItems.tsx'
import { EntityPickerTab, EntityPickerTabBar } from './EntityPickerTabBar.tsx'
import css from './ListPicker.module.css'
import { ListPickerItems } from './ListPickerItems.tsx'
import { ListPickerSearchRow } from './ListPickerSearchRow.tsx'
import { excludeItems, getPickerItemKey, type PickerFilterConfig, type PickerTabConfig, toItemArray } from './picker.ts'
import { useSelectionModel } from './selection.ts'
import { usePickerItems } from './usePickerItems.ts'

export interface PickerInterface {
  /** As if the item were clicked. */
  toggle: (item: AnyRecord) => void
  setQueryString: (text: string) => void
  /** As if the key were pressed in the picker. */
  handleKeyboardEvent: (event: KeyboardEvent) => void
}

interface CommonProps {
  /** What is chosen; the picker follows it. */
  value?: AnyRecord | readonly AnyRecord[] | null
  /** Hears the one item or null, with `multiple` the list of all chosen ones. */
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own kind of item
  onChange?: (selection: any) => void
  multiple?: boolean
  /** What makes two items the same; without it their id. */
  getItemKey?: (item: AnyRecord) => string | undefined
  /** A click on the chosen item takes it back. */
  clearable?: boolean
  hideCheckboxes?: boolean
  /** How many rows are seen at once; a list with more can be searched. */
  maxItems?: number
  /** "simple" is the bare list; "auto" adds the search where it helps. */
  layout?: 'auto' | 'simple' | 'advanced'
  /** "QUERY" lists nothing before something is typed. */
  resultLayout?: 'ALLITEMS' | 'QUERY'
  renderChipContent?: (item: AnyRecord) => string
  noResultsString?: string
  inputType?: string
  initialQuery?: string
  onSearchValueChange?: (text: string) => void
  vars?: AnyRequest['vars']
  disabledItemsIds?: readonly (string | number)[]
  onListChanged?: (items: readonly (AnyRecord | null)[]) => void
  /** Offers the values of a table's column in place of all records. */
  filterConfig?: PickerFilterConfig | null
  pickerInterfaceRef?: Ref<PickerInterface>
  autoFocus?: boolean
  /** The caller filters a fixed data set himself. */
  suppressFilter?: boolean
  /** Given by the popover around it. */
  fullscreen?: boolean
  onClose?: () => void
  onResize?: () => void
}

interface TabsProps {
  tabs: readonly PickerTabConfig[]
  getTabIndex?: (item: AnyRecord) => number
  onTabChange?: (entity: EntityType | null | undefined) => void
}

/** One source of items, or several on tabs. */
export type ListPickerProps = CommonProps & ((PickerTabConfig & { tabs?: undefined }) | TabsProps)

/** Finds a record or a value by a few typed letters and the arrow keys. */
export function ListPicker(props: ListPickerProps) {
  const {
    value,
    onChange,
    multiple = false,
    getItemKey = getPickerItemKey,
    clearable = true,
    maxItems = 5,
    layout = 'auto',
    resultLayout,
    renderChipContent,
    disabledItemsIds = [],
    filterConfig,
    fullscreen = false,
    onResize,
  } = props
  const t = useT()
  const listId = useId()
  const container = useRef<HTMLDivElement>(null)
  const searchField = useRef<HTMLInputElement>(null)
  const list = useListRef(null)

  const [search, setSearch] = useSearchText(props)
  const [active, setActive] = useState(0)
  const [onlyFavorites, setOnlyFavorites] = useState(false)
  const selection = useSelectionModel({
    multiple,
    keyFn: getItemKey,
    initialSelected: toItemArray(value) as AnyRecord[],
  })
  useLayoutEffect(() => selection.setSelected(toItemArray(value) as AnyRecord[]), [selection, value])

  const [valueAtStart] = useState(() => toItemArray(value) as AnyRecord[])
  const { tabs, tab, tabIndex, setTab, tabOf } = useTabs(props, valueAtStart)
  const found = usePickerItems({ ...props, tab, tabIndex, search, onlyFavorites })
  const isAdvanced = useLayoutOnceAdvanced(
    fullscreen || layout === 'advanced',
    layout === 'auto' &&
      (tabs.length > 1 || found.total > maxItems || !!tab.searchPrefilter || !!found.hasHistory || !!search),
  )

  const all = [...(tab.additionalItems ?? []), ...found.items]
  const isPinning = !multiple && isAdvanced && !search && !onlyFavorites
  const pinned = isPinning ? valueAtStart.filter((item) => getItemKey(item) && tabOf(item) === tabIndex) : []
  // The loaded record knows more than what the form kept of it.
  const loadedOf = (item: AnyRecord) => all.find((one) => one && getItemKey(one) === getItemKey(item)) ?? item
  const isListing = resultLayout !== 'QUERY' || !!search
  const items = isListing ? [...pinned.map(loadedOf), ...excludeItems(all, pinned, getItemKey)] : []
  useListNews(props, items)

  const isDisabled = (item: AnyRecord) => disabledItemsIds.some((id) => String(id) === getPickerItemKey(item))
  const remember = useRememberChoice(tab)
  const choose = (item: AnyRecord) => {
    const isChosen = selection.isSelected(item)
    if (isChosen) {
      if (multiple || clearable) remove(item)
    } else {
      remember(item)
      selection.select(item)
      onChange?.(selection.getSelected())
    }
    setSearch('')
    searchField.current?.focus()
  }
  const remove = (item: AnyRecord) => {
    selection.deselect(item)
    onChange?.(selection.getSelected())
  }

  const moveTo = (index: number) => {
    if (index < 0 || index >= items.length) return
    setActive(index)
    list.current?.scrollToRow({ index, align: 'auto' })
  }
  const chooseActive = () => {
    const item = items[active]
    if (item && !isDisabled(item)) choose(item)
  }
  const [chooseWhenLoaded, chooseNothing] = useWhenLoaded(found.pending, chooseActive)
  const onKeyDown = (event: KeyboardEvent) => {
    // Enter that only confirms a composed character chooses nothing; one on a button presses that.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      if (event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      return chooseWhenLoaded()
    }
    chooseNothing()
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      return moveTo(active + (event.key === 'ArrowDown' ? 1 : -1))
    }
    // Without a search field yet, what is typed opens one.
    if (!isAdvanced && layout === 'auto' && isLetter(event)) {
      event.preventDefault()
      setSearch(event.key)
    }
  }
  const type = (text: string) => {
    setSearch(text)
    moveTo(0)
  }

  useImperativeHandle(props.pickerInterfaceRef, () => ({
    toggle: choose,
    setQueryString: type,
    handleKeyboardEvent: onKeyDown,
  }))
  const { autoFocus = true } = props
  useEffect(() => {
    if (autoFocus && !container.current?.contains(document.activeElement)) container.current?.focus()
  }, [autoFocus])
  const resize = useEffectEvent(() => onResize?.())
  // biome-ignore lint/correctness/useExhaustiveDependencies: these change the height
  useEffect(() => resize(), [isAdvanced, maxItems])

  const chosen = multiple ? (selection.getSelected() as AnyRecord[]) : []
  return (
    <div
      ref={container}
      tabIndex={-1}
      className={css.picker}
      data-fullscreen={fullscreen || undefined}
      onKeyDown={onKeyDown}
    >
      {isAdvanced && (
        <ChosenItems
          items={chosen}
          keyOf={getItemKey}
          labelOf={(item) =>
            renderChipContent?.(item) ?? item.displayName ?? String(item[[tab.filterBy].flat()[0]!] ?? '')
          }
          onRemove={remove}
        />
      )}
      {isAdvanced && (
        <ListPickerSearchRow
          ref={searchField}
          tab={tab}
          search={search}
          onSearch={type}
          inputType={props.inputType}
          onlyFavorites={onlyFavorites}
          onOnlyFavorites={setOnlyFavorites}
          onBack={fullscreen ? props.onClose : undefined}
          listId={listId}
          activeId={items.length ? `${listId}-${active}` : undefined}
        />
      )}
      {tabs.length > 1 && (
        <EntityPickerTabBar value={tabIndex} onChange={setTab}>
          {tabs.map(({ label }, index) => (
            <EntityPickerTab key={label} value={index}>
              {label}
            </EntityPickerTab>
          ))}
        </EntityPickerTabBar>
      )}
      <ListPickerItems
        // Another tab begins at its top.
        key={tabIndex}
        id={listId}
        listRef={list}
        label={tab.placeholder ?? t('PICKER.SEARCH.DEFAULT')}
        items={items}
        rowCount={isListing ? items.length + Math.max(0, found.total - found.items.length) : 0}
        maxItems={isAdvanced ? maxItems : Math.min(maxItems, items.length || maxItems)}
        fullscreen={fullscreen}
        active={active}
        multiple={multiple}
        withCheckboxes={multiple && !props.hideCheckboxes}
        clearable={clearable}
        isChosen={(item) => selection.isSelected(item)}
        isDisabled={isDisabled}
        onChoose={choose}
        onPoint={setActive}
        tab={tab}
        counts={filterConfig ? found.counts : undefined}
        pending={found.pending}
        onRetry={found.retry}
        onEndInSight={found.loadMore}
        nothingFound={props.noResultsString ?? t('PICKER.NO_RESULTS_FOUND')}
      />
    </div>
  )
}

const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

function useSearchText({ initialQuery = '', onSearchValueChange }: ListPickerProps) {
  const [search, setSearch] = useState(initialQuery)
  const [startedWith, setStartedWith] = useState(initialQuery)
  if (initialQuery !== startedWith) {
    setStartedWith(initialQuery)
    setSearch(initialQuery)
  }
  const change = (text: string) => {
    if (text === search) return
    setSearch(text)
    onSearchValueChange?.(text)
  }
  return [search, change] as const
}

/** The tab of the first chosen item comes first. */
function useTabs(props: ListPickerProps, valueAtStart: readonly AnyRecord[]) {
  const tabs: readonly PickerTabConfig[] = props.tabs ?? [props]
  const tabOf = (item: AnyRecord) => (props.tabs && tabs.length > 1 && props.getTabIndex?.(item)) || 0
  const [wanted, setTab] = useState(() => (valueAtStart.length ? Math.min(...valueAtStart.map(tabOf)) : 0))
  const tabIndex = Math.min(wanted, tabs.length - 1)
  const tab = tabs[tabIndex]!
  const tell = useEffectEvent(() => {
    if (props.tabs) props.onTabChange?.(tab.entity)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the tab is the news
  useEffect(() => tell(), [tabIndex])
  return { tabs, tab, tabIndex, setTab, tabOf }
}

/** A search field that has been there never goes away again under the typing hands. */
function useLayoutOnceAdvanced(always: boolean, now: boolean) {
  const [once, setOnce] = useState(false)
  if (now && !once) setOnce(true)
  return always || now || once
}

/** Who types and presses Enter means the first hit for what he typed, not what still stands there. */
function useWhenLoaded(pending: boolean, action: () => void) {
  const isWaiting = useRef(false)
  const act = useEffectEvent(() => {
    if (isWaiting.current) action()
    isWaiting.current = false
  })
  useEffect(() => {
    if (!pending) act()
  }, [pending])
  const wait = (waits: boolean) => {
    isWaiting.current = waits
  }
  return [() => (pending ? wait(true) : action()), () => wait(false)] as const
}

function useListNews({ onListChanged }: ListPickerProps, items: readonly (AnyRecord | null)[]) {
  const tell = useEffectEvent(() => onListChanged?.(items))
  const keys = items.map(getPickerItemKey).join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is new in every render, its items are not
  useEffect(() => tell(), [keys])
}

/** Notes a chosen customer, supplier, project or article for the next time. */
function useRememberChoice({ entity, useSearchHistory: wanted }: PickerTabConfig) {
  const { saveSearchItem } = useSearchHistory()
  const known = searchHistoryEntities.find((one): one is SearchHistoryEntity => one === entity)
  return ({ id, number, name }: AnyRecord) => {
    if (wanted && known && id) saveSearchItem(known, { id: String(id), number: String(number ?? ''), name: name ?? '' })
  }
}
