import { useLayoutEffect, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import type { CellName, GridColumn } from '../columns.ts'
import css from './grid.module.css'
import { SELECTION_COLUMN } from './ownColumns.ts'
import { stickyProps } from './sticky.ts'

/** A column that the rows render, with the properties that its cells share. */
export interface DrawnColumn {
  column: GridColumn
  className: string
  place: ReturnType<typeof placeOf>
}

/** The columns to render: the visible ones, a margin on both sides, and the sticky ones. */
export function useDrawnColumns(scroller: HTMLElement | null, columns: GridColumn[], isWhole: boolean) {
  const [left, setLeft] = useState(0)
  const [right, setRight] = useState(window.innerWidth)
  useLayoutEffect(() => {
    if (!scroller) return
    const look = () => {
      const { scrollLeft, clientWidth } = scroller
      // Texts can be wider than their column's `width`, so the next columns are further to the right.
      setLeft(Math.floor(scrollLeft / STEP - 2) * STEP)
      setRight(Math.ceil((scrollLeft + clientWidth) / STEP + 0.5) * STEP)
    }
    // Synchronous, so that the new columns are there before the browser paints the new scroll position.
    const follow = () => flushSync(look)
    const size = new ResizeObserver(look)
    size.observe(scroller)
    scroller.addEventListener('scroll', follow, { passive: true })
    return () => {
      size.disconnect()
      scroller.removeEventListener('scroll', follow)
    }
  }, [scroller])

  return useMemo(() => {
    const naming = columns.find(({ names }) => names)
    const first = columns[columns[0]?.id === SELECTION_COLUMN.id ? 1 : 0]
    let end = 0
    let isBehindGap = false
    return columns.flatMap((column, index): DrawnColumn | [] => {
      end += column.width
      if (!isWhole && !column.sticky && (end < left || end - column.width > right)) {
        isBehindGap = true
        return []
      }
      const ink =
        column === naming ? css.naming : column === (naming ?? first) ? css.name : isFigure(column) && css.fine
      const className = `${css.cell} ${ink || ''} ${column.sticky ? '' : css.moving}`
      const place = placeOf(columns, index, isBehindGap)
      isBehindGap = false
      return { column, className, place }
    })
  }, [columns, isWhole, left, right])
}

/** Dates, amounts and the numbers of records are small. */
const isFigure = ({ id, accessor = id, cellType, alignment }: GridColumn) =>
  alignment === 'right' ||
  figures.includes(cellType as CellName) ||
  /(^|\.|contract|invoice)number$/i.test(String(accessor))
const figures: CellName[] = ['Date', 'Time', 'Currency', 'Number', 'Percentage']

/** The horizontal distance in pixels after which the rows are rendered again. */
const STEP = 200

function placeOf(columns: GridColumn[], index: number, isBehindGap: boolean) {
  const { style, ...edge } = stickyProps(columns, index) ?? {}
  return { ...edge, style: isBehindGap ? { ...style, gridColumn: index + 1 } : style, 'aria-colindex': index + 1 }
}
