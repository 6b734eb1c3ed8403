import { type ReactNode, type RefObject, useState } from 'react'
import type { AnyRecord } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom, useRemToPx } from '../lib/dom.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { VirtualList, type VirtualListHandle } from '../ui/lists/VirtualList.tsx'
import { LoadingLine } from '../ui/waiting/Spinner.tsx'
import css from './ListPickerItems.module.css'

interface Props {
  id: string
  label: string
  listRef: RefObject<VirtualListHandle | null>
  multiple: boolean
  /** The id of the active option, if the list itself has the focus. */
  activeId?: string
  /** Null stands for records that are not loaded yet. */
  items: readonly (AnyRecord | null)[]
  /** The number of rows, including those that can still be loaded. */
  rowCount: number
  /** Rows have three lines on phones. */
  isHigh?: boolean
  /** In rows; by default the list fills the available space. */
  height?: number
  pending: boolean
  onRetry?: () => void
  onEndInSight: () => void
  nothingFound: string
  children: (item: AnyRecord, index: number) => ReactNode
}

/** Draws the visible rows of a picker, or says why there are none. */
export function ListPickerItems({
  id,
  label,
  listRef,
  multiple,
  activeId,
  items,
  rowCount,
  isHigh,
  height,
  pending,
  onRetry,
  onEndInSight,
  nothingFound,
  children,
}: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('md')
  const rowHeight = useRemToPx(isHigh && isPhone ? 4.25 : 3)
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  return (
    <div
      className={css.area}
      style={height === undefined ? { flex: 1 } : { height: rowHeight * height }}
      aria-busy={pending}
    >
      {pending && <LoadingLine className={css.progress} />}
      {rowCount > 0 ? (
        <div
          ref={setScroller}
          id={id}
          role="listbox"
          aria-label={label}
          aria-multiselectable={multiple}
          aria-activedescendant={activeId}
          tabIndex={activeId ? 0 : undefined}
          className={css.list}
        >
          <VirtualList
            ref={listRef}
            scroller={scroller}
            count={rowCount}
            itemHeight={rowHeight}
            onRange={(_, last) => last + SPARE >= items.length && onEndInSight()}
          >
            {(index) => {
              const item = items[index]
              return item ? children(item, index) : <div className={css.bar} />
            }}
          </VirtualList>
        </div>
      ) : (
        !pending && (
          <p className={css.nothing} role="status">
            {onRetry ? t('LISTS_PAGES.FAILED') : nothingFound}
            {onRetry && <BaseActionButton title={t('LISTS_PAGES.FAILED.BUTTON')} onClick={onRetry} />}
          </p>
        )
      )}
    </div>
  )
}

/** The number of rows below the visible ones whose records are loaded, too. */
const SPARE = 3
