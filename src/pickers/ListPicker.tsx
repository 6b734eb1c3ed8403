import {
  type HTMLAttributes,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  use,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import type { AnyRecord, AnyRequest } from '../data/request.ts'
import { searchHistoryEntities, useSearchHistory } from '../data/searchHistory.ts'
import { useT } from '../i18n/texts.ts'
import { tabStops } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { useFindByLetters } from '../ui/lists/listNavigation.ts'
import type { VirtualListHandle } from '../ui/lists/VirtualList.tsx'
import { ChosenItems } from './ChosenItems.tsx'
import { EntityPickerTab, EntityPickerTabBar } from './EntityPickerTabBar.tsx'
import { FavoriteButton } from './FavoriteButton.tsx'
import css from './ListPicker.module.css'
import { ListPickerItems } from './ListPickerItems.tsx'
import { ListPickerRow } from './ListPickerRow.tsx'
import { ListPickerSearchRow } from './ListPickerSearchRow.tsx'
import { ClosePickerContext, ConfirmedSearchContext, useTakeTyped } from './PickerPopover.tsx'
import { excludeItems, getPickerItemKey, type PickerFilterConfig, type PickerTabConfig, toItemArray } from './picker.ts'
import { UnansweredSearchContext } from './unansweredSearch.tsx'
import { useListKeyboard } from './useListKeyboard.ts'
import { usePickerItems } from './usePickerItems.ts'
import { useSearches } from './useSearches.ts'

interface CommonProps {
  /** The chosen item or items. The picker follows changes. */
  value?: AnyRecord | readonly AnyRecord[] | null
  /** Receives the item or null, or with `multiple` all chosen items. */
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own type of item
  onChange?: (selection: any) => void
  multiple?: boolean
  /** Returns the identity of an item; by default its id. */
  getItemKey?: (item: AnyRecord) => string | undefined
  /** Whether a click on the chosen item clears it. */
  clearable?: boolean
  /** The number of visible rows. Longer lists get a search field. */
  maxItems?: number
  /** On phones, rows have another line for the company that a record belongs to. */
  hasOwners?: boolean
  /** "advanced" always has a search field, "auto" adds it to long lists, "simple" only for letters that begin no item. */
  layout?: 'auto' | 'simple' | 'advanced'
  /** Column titles above the rows. */
  head?: ReactNode
  renderChipContent?: (item: AnyRecord) => string
  inputMode?: HTMLAttributes<HTMLElement>['inputMode']
  /** The list can be empty until the user types. It then says nothing about missing results. */
  startsEmpty?: boolean
  onSearchValueChange?: (text: string) => void
  /**
   * For pickers that accept free text: takes it and closes the picker when the user leaves it with Tab, Back or a click
   * elsewhere. Escape discards the text. By default Tab and the click choose from the list.
   */
  onLeave?: () => void
  /** The texts with which the list starts. All but the last are confirmed. */
  searches?: readonly string[]
  vars?: AnyRequest['vars']
  disabledItemsIds?: readonly (string | number)[]
  /** Offers the values of a table column instead of all records. */
  filterConfig?: PickerFilterConfig | null
  autoFocus?: boolean
  /** Set if the caller filters `fixedDataSet` itself. */
  suppressFilter?: boolean
  /** Set by the surrounding popover. */
  fullscreen?: boolean
  onClose?: () => void
  onResize?: () => void
}

interface TabsProps {
  tabs: readonly PickerTabConfig[]
  getTabIndex?: (item: AnyRecord) => number
  /** Until the user chooses a tab, a search without results continues on the next one. */
  searchesAllTabs?: boolean
  onTabChange?: (entity: EntityType | null | undefined) => void
}

/** A picker has one source of items, or several on tabs. */
export type ListPickerProps = CommonProps & ((PickerTabConfig & { tabs?: undefined }) | TabsProps)

/** A list in which the user finds a record or value by typing a few letters, or with the arrow keys. */
export function ListPicker(props: ListPickerProps) {
  const { multiple = false, getItemKey = getPickerItemKey, maxItems = 5 } = props
  const { layout = 'auto', fullscreen = false, disabledItemsIds = [] } = props
  const t = useT()
  const listId = useId()
  const searchField = useRef<HTMLInputElement>(null)
  const list = useRef<VirtualListHandle>(null)

  const { texts, answered, setTexts, confirm, answer } = useSearches(searchField, props)
  const search = texts[0]!
  const isConfirmed = texts.length > 1
  /** Whether there is a text that has chosen nothing yet. */
  const isSearching = !answered && texts.some(Boolean)
  const confirmedSearch = use(ConfirmedSearchContext)
  // What the user has confirmed is chosen from the list.
  const onLeave = isConfirmed ? undefined : props.onLeave
  useLeaveUnanswered(props, isConfirmed && !confirmedSearch ? texts : undefined)
  const [onlyFavorites, setOnlyFavorites] = useState(false)
  const [chosen, setChosen] = useChosen(props)
  const { tabs, tab, tabIndex, setTab, skipTab, chosenAtStart, wasEmpty } = useTabs(props, search)
  // If the program fills in an empty field while its picker is open, a click on this value confirms it.
  const clearable = (props.clearable ?? true) && !wasEmpty
  const found = usePickerItems({ ...props, tab, tabIndex, search, onlyFavorites })
  if (search && !onlyFavorites && !found.pending && !found.retry && !found.items.length) skipTab()
  const isAdvanced = useLayoutOnceAdvanced(
    fullscreen || layout === 'advanced',
    !!search || (layout === 'auto' && (tabs.length > 1 || found.total > maxItems || !!found.hasHistory)),
  )
  // Otherwise a list with one recent choice would look as if there were no others.
  const head = props.head ?? (fullscreen && found.hasHistory && t('PICKER.RECENT'))
  const isPinning = !multiple && isAdvanced && !search && !onlyFavorites
  const items = withPinned(found.items, isPinning ? chosenAtStart : [], getItemKey)

  const remember = useRememberChoice(tab)
  const isChosen = (item: AnyRecord) => chosen.some((one) => getItemKey(one) === getItemKey(item))
  const remove = (item: AnyRecord) => setChosen(chosen.filter((one) => getItemKey(one) !== getItemKey(item)))
  const closePicker = use(ClosePickerContext)
  const { findByLetters, restart } = useFindByLetters()
  const choose = (item: AnyRecord, clears = clearable && !search) => {
    restart()
    if (!isChosen(item)) {
      remember(item)
      setChosen(multiple ? [...chosen, item] : [item])
    } else if (multiple || clears) remove(item)
    else closePicker()
    goOn(item)
  }
  /** After a choice, the list goes on to what the user has typed since. */
  const goOn = (item: AnyRecord) => {
    const next = texts.slice(1)
    // The others that were found stay in their places, because the user may choose several of them.
    if (multiple && search && !next[0]) answer(getItemKey(item))
    else if (search || next.length) show(next.length ? next : [''])
    // After an early Enter the user may already be in the next field.
    if (!next.length) searchField.current?.focus()
  }
  const isDisabled = (item: AnyRecord) => disabledItemsIds.some((id) => String(id) === getPickerItemKey(item))
  const chosenIndex = multiple || search ? -1 : items.findIndex((item) => item && isChosen(item))
  const { active, point, moveTo, moveToStart, onKeyDown, leave } = useListKeyboard({
    count: items.length,
    keyAt: (index) => items[index] && getItemKey(items[index]),
    first: chosenIndex >= 0 ? chosenIndex : items[0] && tab.isOfferedLast?.(items[0]) ? -1 : 0,
    pending: found.pending,
    onMove: (index) => list.current?.scrollToItem(index),
    isConfirmed,
    onEarlyEnter: (isLeaving) => {
      // The user has neither typed nor seen what Enter would choose.
      if (!search && !isConfirmed && !items.length) return
      confirm()
      // After Enter, the user can search for another item.
      if (isLeaving || !multiple) confirmedSearch?.confirm(search)
    },
    onEnter: (index, isLeaving = !!confirmedSearch?.isHidden) => {
      const item = items[index]
      const next = texts[1]
      if (item && !isDisabled(item)) {
        if (answered && answered.key === getItemKey(item) && isChosen(item)) return closePicker()
        // A chosen item that is found again stays.
        if (multiple && isChosen(item) && (isSearching || isLeaving)) goOn(item)
        else choose(item, false)
        // With several values, Tab chooses a last one. After Enter, the user goes on choosing.
        if (isLeaving && next) confirmedSearch?.confirm(next)
        else if (isLeaving && multiple) closePicker()
        return
      }
      const notFound = texts.filter(Boolean).join(', ')
      if (isConfirmed) show([notFound])
      // The next letter begins a new search.
      if (!next) searchField.current?.select()
      if (!isLeaving) return
      // A closed company is found, but not chosen by Enter.
      const mistake = items.length ? 'ERROR.INVALID_VALUE' : 'PICKER.NO_RESULTS_FOUND'
      confirmedSearch?.fail(notFound, t(found.retry ? 'LISTS_PAGES.FAILED' : mistake))
    },
    // Tab only chooses what the user has searched for or, in a list without a search field, moved to.
    takesTab: (hasMoved) => !!confirmedSearch && !onLeave && (isAdvanced ? isSearching : hasMoved && !multiple),
    // Tab leaves the picker, and the browser moves on from its field. The right arrow key leads to the icons and tabs.
    onTabAway: () => flushSync(() => (onLeave ? onLeave() : !isSearching && closePicker())),
    onLetter: (letter) => {
      let typed = letter.trim()
      if (layout === 'simple' && !isAdvanced) {
        const names = items.map((item) => (item ? String(nameOf(item)) : ''))
        const { index, text } = findByLetters(letter, names, active)
        if (index !== undefined) return moveTo(index)
        // Letters that begin no item become a search.
        typed = text
      }
      if (!typed) return
      // The search field may not be shown yet, or be disabled for the favourites.
      flushSync(() => {
        setOnlyFavorites(false)
        write((answered ? '' : texts.at(-1)) + typed)
      })
      searchField.current?.focus()
    },
  })
  function show(next: string[]) {
    setTexts(next)
    moveToStart()
  }
  const write = (text: string) => (isConfirmed ? setTexts(texts.with(-1, text)) : show([text]))
  useTakeTyped((how) => {
    // After Escape and Back, only what the user has confirmed is chosen.
    if ((how === 'elsewhere' || isConfirmed) && leave()) return true
    if (onLeave && how !== 'escape') onLeave()
    // An emptied search removes a text that was not found from the field.
    else if (how === 'elsewhere' && !isSearching) closePicker()
    else return false
    return true
  })

  const nameOf = (item: AnyRecord) => props.renderChipContent?.(item) ?? item.displayName ?? firstField(item, tab)
  // The values of a table column can include an empty one.
  const blank = t('COMMON.BLANK')
  const isBlank = (item: AnyRecord) => !!props.filterConfig && !nameOf(item)
  const favoriteOf = (item: AnyRecord | null | undefined) =>
    item && tab.favorites && tab.entity ? { entity: tab.entity, id: item.id } : undefined
  const activeFavorite = favoriteOf(items[active])
  useResizeNews(props, [isAdvanced, maxItems].join())
  const container = useFocusAtStart(props, !isAdvanced && items.length > 0)
  useScrollTo(list, chosenIndex)
  const activeId = items[active] ? `${listId}-${active}` : undefined
  return (
    <div
      ref={container}
      tabIndex={-1}
      className={css.picker}
      onKeyDown={(event) => {
        onKeyDown(event)
        if (event.target === searchField.current) moveToButtons(event)
      }}
    >
      {isAdvanced && (
        <ListPickerSearchRow
          ref={searchField}
          tab={tab}
          search={texts.at(-1)!}
          onSearch={write}
          inputMode={props.inputMode}
          onlyFavorites={onlyFavorites}
          onOnlyFavorites={(only) => {
            setOnlyFavorites(only)
            moveToStart()
          }}
          onBack={fullscreen ? props.onClose : undefined}
          listId={listId}
          activeId={activeId}
        />
      )}
      {isAdvanced && multiple && (
        <ChosenItems
          items={chosen}
          keyOf={getItemKey}
          labelOf={(item) => (isBlank(item) ? blank : nameOf(item))}
          onRemove={remove}
          searchField={searchField}
        />
      )}
      {tabs.length > 1 && (
        <EntityPickerTabBar
          value={tabIndex}
          onChange={(index) => {
            setTab(index)
            moveToStart()
            searchField.current?.focus()
          }}
        >
          {tabs.map(({ label }, index) => (
            <EntityPickerTab key={label} value={index}>
              {label}
            </EntityPickerTab>
          ))}
        </EntityPickerTabBar>
      )}
      {activeFavorite && <FavoriteButton {...activeFavorite} name={nameOf(items[active]!)} />}
      {head && items.length > 0 && <div className={css.head}>{head}</div>}
      <ListPickerItems
        // Resets the scroll position when the user changes the tab.
        key={tabIndex}
        id={listId}
        listRef={list}
        activeId={isAdvanced ? undefined : activeId}
        label={isAdvanced ? (tab.placeholder ?? t('PICKER.SEARCH.DEFAULT')) : t('INPUTS.COMBO')}
        multiple={multiple}
        items={items}
        rowCount={items.length + Math.max(0, found.total - found.items.length)}
        // Short lists are as high as their items. Lists with a search field keep their height while the user types.
        isHigh={props.hasOwners}
        height={fullscreen ? undefined : isAdvanced ? maxItems : Math.min(maxItems, items.length || maxItems)}
        pending={found.pending}
        onRetry={found.retry}
        onEndInSight={found.loadMore}
        nothingFound={props.startsEmpty && !search ? '' : t('PICKER.NO_RESULTS_FOUND')}
      >
        {(item, index) => (
          <ListPickerRow
            id={`${listId}-${index}`}
            isActive={index === active}
            isChosen={isChosen(item)}
            isDisabled={isDisabled(item)}
            withCheckbox={multiple}
            withDeselect={!multiple && clearable}
            count={found.counts?.get(item)}
            favorite={favoriteOf(item)}
            onPoint={() => point(index)}
            onChoose={(clears) => choose(item, clears)}
          >
            {isBlank(item) ? blank : tab.renderItemContent(item, items)}
          </ListPickerRow>
        )}
      </ListPickerItems>
    </div>
  )
}

/** Moves the focus from the end of the search text to the buttons of the picker and its footer. */
function moveToButtons(event: KeyboardEvent<HTMLElement>) {
  const field = event.target as HTMLInputElement
  if (event.key !== 'ArrowRight' || event.shiftKey || field.selectionStart !== field.value.length) return
  const stops = tabStops(event.currentTarget.parentElement)
  const next = stops[stops.indexOf(field) + 1]
  if (!next) return
  event.preventDefault()
  next.focus()
}

/** The first searched field, which serves as the name of an item. */
const firstField = (item: AnyRecord, { filterBy }: PickerTabConfig) => String(item[[filterBy].flat()[0]!] ?? '')

function withPinned(
  all: readonly (AnyRecord | null)[],
  pinned: readonly AnyRecord[],
  keyOf: (item: AnyRecord) => string | undefined,
) {
  // Prefers the loaded record, because the form's value can lack fields.
  const loadedOf = (item: AnyRecord) => all.find((one) => one && keyOf(one) === keyOf(item)) ?? item
  return pinned.length ? [...pinned.map(loadedOf), ...excludeItems(all, pinned, keyOf)] : all
}

/** Hands the confirmed searches over if the picker disappears before their answer. */
function useLeaveUnanswered(props: ListPickerProps, texts: readonly string[] | undefined) {
  const id = useId()
  const add = use(UnansweredSearchContext)
  const leave = useEffectEvent(() => {
    if (!texts) return
    const searches = [...texts.filter(Boolean), '']
    add((others) => [...others, { id, picker: <ListPicker {...props} searches={searches} /> }])
  })
  useEffect(() => () => leave(), [])
}

/** The chosen items, in the order of their choice. A new `value` from the caller replaces them. */
function useChosen({ value, multiple, onChange }: ListPickerProps) {
  const given = () => ({ value, items: toItemArray(value) as AnyRecord[] })
  const [current, setCurrent] = useState(given)
  if (current.value !== value) setCurrent(given())
  const change = (items: AnyRecord[]) => {
    setCurrent({ value, items })
    onChange?.(multiple ? items : (items[0] ?? null))
  }
  return [current.items, change] as const
}

/** The tabs. The first one shown is that of the chosen item. */
function useTabs(props: ListPickerProps, search: string) {
  const { getItemKey = getPickerItemKey } = props
  const tabs: readonly PickerTabConfig[] = props.tabs ?? [props]
  const tabOf = (item: AnyRecord) => (props.tabs && tabs.length > 1 && props.getTabIndex?.(item)) || 0
  const [chosen] = useState(() => toItemArray(props.value) as AnyRecord[])
  const [wanted, setWanted] = useState(() => (chosen.length ? Math.min(...chosen.map(tabOf)) : 0))
  const first = Math.min(wanted, tabs.length - 1)
  /** The last search without results on each tab. Undefined if the user decides about the tab. */
  const [missed, setMissed] = useState<Record<number, string> | undefined>(
    props.tabs && props.searchesAllTabs ? {} : undefined,
  )
  // A longer text cannot have results either, so the tabs do not flicker while the user types.
  const isMissed = (index: number) => missed?.[index] !== undefined && search.startsWith(missed[index])
  const tabIndex = tabs.map((_, step) => (first + step) % tabs.length).find((index) => !isMissed(index)) ?? first
  const tab = tabs[tabIndex]!
  const tell = useEffectEvent(() => {
    if (props.tabs) props.onTabChange?.(tab.entity)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of tab
  useEffect(() => tell(), [tabIndex])
  const chosenAtStart = chosen.filter((item) => getItemKey(item) && tabOf(item) === tabIndex)
  const setTab = (index: number) => {
    setWanted(index)
    setMissed(undefined)
  }
  const skipTab = () => {
    if (missed && !isMissed(tabIndex)) setMissed({ ...missed, [tabIndex]: search })
  }
  return { tabs, tab, tabIndex, setTab, skipTab, chosenAtStart, wasEmpty: !chosen.length }
}

/** Once shown, the search field stays, so that it does not disappear while the user types. */
function useLayoutOnceAdvanced(always: boolean, now: boolean) {
  const [once, setOnce] = useState(false)
  if (now && !once) setOnce(true)
  return always || now || once
}

/**
 * Focuses the picker, because lists without a search field can be used with the keyboard, too. As soon as such a list
 * has items, it takes the focus itself, so that screen readers name the active one.
 */
function useFocusAtStart({ autoFocus = true }: ListPickerProps, hasOnlyList: boolean) {
  const container = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (autoFocus && !container.current?.contains(document.activeElement)) container.current?.focus()
  }, [autoFocus])
  useEffect(() => {
    if (hasOnlyList && document.activeElement === container.current)
      container.current?.querySelector<HTMLElement>('[role=listbox]')?.focus()
  }, [hasOnlyList])
  return container
}

/** Shows the chosen item of a list that is longer than its visible part. */
function useScrollTo(list: RefObject<VirtualListHandle | null>, chosenIndex: number) {
  const scroll = useEffectEvent(() => list.current?.scrollToItem(chosenIndex))
  const hasChosen = chosenIndex > 0
  useEffect(() => {
    if (hasChosen) scroll()
  }, [hasChosen])
}

function useResizeNews({ onResize }: ListPickerProps, size: string) {
  const tell = useEffectEvent(() => onResize?.())
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of size
  useEffect(() => tell(), [size])
}

/** Stores a chosen customer, supplier, project or article in the search history. */
export function useRememberChoice({ entity, useSearchHistory: wanted }: PickerTabConfig) {
  const { saveSearchItem } = useSearchHistory()
  const known = searchHistoryEntities.find((one) => one === entity)
  return ({ id, number, name }: AnyRecord) => {
    if (wanted && known && id) saveSearchItem(known, { id: String(id), number: String(number ?? ''), name: name ?? '' })
  }
}
