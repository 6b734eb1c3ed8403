import { type ReactNode, type Ref, useImperativeHandle, useMemo } from 'react'
import { List, type RowComponentProps, useListRef } from 'react-window'
import css from './grid.module.css'

export interface VirtualListHandle {
  /** Scrolls just far enough; the scrolling element's scroll-padding leaves room for a header that stays. */
  scrollToItem: (index: number) => void
}

interface Props {
  ref?: Ref<VirtualListHandle>
  /** The element that scrolls; a header and other content may stand in it, too. */
  scroller: HTMLElement | null
  count: number
  /** A new function makes the list forget all heights. */
  itemHeight: number | ((index: number) => number)
  onRange: (first: number, last: number) => void
  /** Draws one item; a new function draws all visible ones again. */
  children: (index: number) => ReactNode
}

export function VirtualList({ ref, scroller, count, itemHeight, onRange, children }: Props) {
  const list = useListRef(null)
  useImperativeHandle(ref, () => ({ scrollToItem: (index) => list.current?.scrollToRow({ index, align: 'auto' }) }), [
    list,
  ])
  const rowProps = useMemo(() => ({ render: children }), [children])
  return (
    <List
      listRef={list}
      role="presentation"
      scrollElement={scroller}
      // Until it has measured the room, a list would draw a single row, and the others in a second go.
      defaultHeight={window.innerHeight}
      rowCount={count}
      rowHeight={itemHeight}
      rowComponent={Item}
      rowProps={rowProps}
      // what comes into sight while the browser still draws: fast scrolling shows rows, not white
      overscanCount={12}
      onRowsRendered={({ startIndex, stopIndex }) => onRange(startIndex, stopIndex)}
    />
  )
}

function Item({ index, style, render }: RowComponentProps<{ render: Props['children'] }>) {
  return (
    <div role="presentation" className={css.item} style={style} data-index={index}>
      {render(index)}
    </div>
  )
}
