import { Star, X } from 'lucide-react'
import type { CSSProperties, ReactElement } from 'react'
import { List, type ListImperativeAPI, type RowComponentProps } from 'react-window'
import { useFavoritesRegister } from '../data/favorites.ts'
import type { AnyRecord } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useRemToPx } from '../lib/dom.ts'
import { BaseActionButton } from '../ui/BaseActionButton.tsx'
import { Checkbox } from '../ui/Checkbox.tsx'
import css from './ListPicker.module.css'
import { getPickerItemKey, type PickerTabConfig } from './picker.ts'

interface Props {
  id: string
  label: string
  listRef: React.RefObject<ListImperativeAPI | null>
  /** Null where a record is not loaded yet. */
  items: readonly (AnyRecord | null)[]
  /** With those that can still be loaded. */
  rowCount: number
  maxItems: number
  fullscreen: boolean
  tab: PickerTabConfig
  /** How often each value occurs. */
  counts?: ReadonlyMap<string | undefined, number>
  active: number
  multiple: boolean
  withCheckboxes: boolean
  clearable: boolean
  isChosen: (item: AnyRecord) => boolean
  isDisabled: (item: AnyRecord) => boolean
  onChoose: (item: AnyRecord) => void
  onPoint: (index: number) => void
  pending: boolean
  onRetry?: () => void
  onEndInSight: () => void
  nothingFound: string
}

/** The rows of a picker; only the visible ones are drawn. */
export function ListPickerItems(props: Props) {
  const { id, label, listRef, items, rowCount, maxItems, fullscreen, multiple, pending, onRetry, onEndInSight } = props
  const t = useT()
  const rowHeight = useRemToPx(3)
  return (
    <div
      className={css.area}
      // One pixel less, and the last row fits without a scroll bar.
      style={fullscreen ? undefined : { height: rowHeight * maxItems - 1 }}
      aria-busy={pending}
    >
      {pending && <div className={css.progress} />}
      {rowCount > 0 ? (
        <List
          id={id}
          role="listbox"
          aria-label={label}
          aria-multiselectable={multiple}
          className={css.list}
          listRef={listRef}
          rowCount={rowCount}
          rowHeight={(index) => (index === rowCount - 1 ? rowHeight - 1 : rowHeight)}
          defaultHeight={rowHeight * maxItems}
          overscanCount={3}
          rowComponent={Row}
          rowProps={{ render: (index, style) => <Item key={index} {...props} index={index} style={style} /> }}
          onRowsRendered={(_, { stopIndex }) => stopIndex >= items.length && onEndInSight()}
        />
      ) : (
        !pending && (
          <p className={css.nothing} role="status">
            {onRetry ? t('LISTS_PAGES.FAILED') : props.nothingFound}
            {onRetry && <BaseActionButton title={t('LISTS_PAGES.FAILED.BUTTON')} onClick={onRetry} />}
          </p>
        )
      )}
    </div>
  )
}

const Row = ({
  index,
  style,
  render,
}: RowComponentProps<{ render: (index: number, style: CSSProperties) => ReactElement }>) => render(index, style)

interface ItemProps extends Props {
  index: number
  style: CSSProperties
}

function Item({ id, index, style, items, tab, counts, active, onPoint, onChoose, ...list }: ItemProps) {
  const item = items[index]
  if (!item)
    return (
      <div style={style} className={css.option} aria-hidden>
        <span className={css.bar} />
      </div>
    )
  const isChosen = list.isChosen(item)
  const isDisabled = list.isDisabled(item)
  const count = counts?.get(getPickerItemKey(item))
  return (
    <div
      style={style}
      id={`${id}-${index}`}
      role="option"
      aria-selected={isChosen}
      aria-disabled={isDisabled || undefined}
      aria-posinset={index + 1}
      aria-setsize={items.length}
      className={css.option}
      data-active={index === active ? '' : undefined}
      onPointerMove={() => index !== active && onPoint(index)}
      onClick={() => !isDisabled && onChoose(item)}
    >
      {list.withCheckboxes && <Checkbox aria-hidden tabIndex={-1} readOnly checked={isChosen} />}
      <span className={css.content}>{tab.renderItemContent(item, items)}</span>
      {count !== undefined && <span className={css.count}>({count})</span>}
      {isChosen && !list.multiple && list.clearable && <X size={16} aria-hidden className={css.deselect} />}
      {tab.favorites && tab.entity && <FavoriteStar entity={tab.entity} id={item.id} isActive={index === active} />}
    </div>
  )
}

interface StarProps {
  entity: NonNullable<PickerTabConfig['entity']>
  id: number | string
  isActive: boolean
}

function FavoriteStar({ entity, id, isActive }: StarProps) {
  const t = useT()
  const { register, toggleFavorite } = useFavoritesRegister()
  const isFavorite = !!register[entity]?.some((favorite) => String(favorite) === String(id))
  return (
    <button
      type="button"
      className={css.star}
      // The keyboard reaches the star of the marked row only, so that the way past the list is short.
      tabIndex={isActive ? 0 : -1}
      aria-label={t('COMMON.FAVORITES')}
      aria-pressed={isFavorite}
      onClick={(event) => {
        event.stopPropagation()
        toggleFavorite(entity, id).catch(() => {})
      }}
    >
      <Star size={18} aria-hidden />
    </button>
  )
}
