import { useLayoutEffect, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import css from './grid.module.css'
import { SELECTION_COLUMN } from './ownColumns.ts'
import { stickyProps } from './sticky.ts'
import type { GridColumn } from './types.ts'

/** A column of which the rows have cells, and what is the same for all of these. */
export interface DrawnColumn {
  column: GridColumn
  className: string
  place: ReturnType<typeof placeOf>
}

/** The columns in sight, a little more on either side, and those that stay at an edge. */
export function useDrawnColumns(scroller: HTMLElement | null, columns: GridColumn[], isWhole: boolean) {
  const [left, setLeft] = useState(0)
  const [right, setRight] = useState(window.innerWidth)
  useLayoutEffect(() => {
    if (!scroller) return
    const look = () => {
      const { scrollLeft, clientWidth } = scroller
      setLeft(Math.floor(scrollLeft / STEP - 0.5) * STEP)
      setRight(Math.ceil((scrollLeft + clientWidth) / STEP + 0.5) * STEP)
    }
    // Before the browser draws the new place.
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
    let end = 0
    let isBehindGap = false
    return columns.flatMap((column, index): DrawnColumn | [] => {
      end += column.width
      if (!isWhole && !column.sticky && (end < left || end - column.width > right)) {
        isBehindGap = true
        return []
      }
      const isNaming = index === (columns[0] === SELECTION_COLUMN ? 1 : 0)
      const className = `${css.cell} ${isNaming ? css.name : ''} ${column.sticky ? '' : css.moving}`
      const place = placeOf(columns, index, isBehindGap)
      isBehindGap = false
      return { column, className, place }
    })
  }, [columns, isWhole, left, right])
}

/** Pixels of the way sideways after which the rows are drawn again. */
const STEP = 200

function placeOf(columns: GridColumn[], index: number, isBehindGap: boolean) {
  const { style, ...edge } = stickyProps(columns, index) ?? {}
  return { ...edge, style: isBehindGap ? { ...style, gridColumn: index + 1 } : style, 'aria-colindex': index + 1 }
}
