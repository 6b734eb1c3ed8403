import type { ReactElement, ReactNode, RefObject } from 'react'
import { List, type ListImperativeAPI, type RowComponentProps } from 'react-window'
import type { AnyRecord } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useRemToPx } from '../lib/dom.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { LoadingLine } from '../ui/waiting/Spinner.tsx'
import css from './ListPickerItems.module.css'

interface Props {
  id: string
  label: string
  listRef: RefObject<ListImperativeAPI | null>
  multiple: boolean
  /** The id of the active option, if the list itself has the focus. */
  activeId?: string
  /** Null stands for records that are not loaded yet. */
  items: readonly (AnyRecord | null)[]
  /** The number of rows, including those that can still be loaded. */
  rowCount: number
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
  height,
  pending,
  onRetry,
  onEndInSight,
  nothingFound,
  children,
}: Props) {
  const t = useT()
  const rowHeight = useRemToPx(3)
  const row = ({ index, style }: Pick<RowComponentProps, 'index' | 'style'>) => {
    const item = items[index]
    return (
      <div style={style} role="presentation">
        {item ? children(item, index) : <div className={css.bar} />}
      </div>
    )
  }
  return (
    <div
      className={css.area}
      // One pixel less, because `rowHeight` makes the last row one pixel lower.
      style={height === undefined ? { flex: 1 } : { height: rowHeight * height - 1 }}
      aria-busy={pending}
    >
      {pending && <LoadingLine className={css.progress} />}
      {rowCount > 0 ? (
        <List
          id={id}
          role="listbox"
          aria-label={label}
          aria-multiselectable={multiple}
          aria-activedescendant={activeId}
          tabIndex={activeId ? 0 : undefined}
          className={css.list}
          listRef={listRef}
          rowCount={rowCount}
          rowHeight={(index) => (index === rowCount - 1 ? rowHeight - 1 : rowHeight)}
          defaultHeight={rowHeight * (height ?? 20)}
          overscanCount={3}
          rowComponent={Row}
          rowProps={{ row }}
          onRowsRendered={(_, { stopIndex }) => stopIndex >= items.length && onEndInSight()}
        />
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

type DrawRow = (place: Pick<RowComponentProps, 'index' | 'style'>) => ReactElement
const Row = ({ row, index, style }: RowComponentProps<{ row: DrawRow }>) => row({ index, style })
