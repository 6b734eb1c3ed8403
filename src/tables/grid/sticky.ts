import type { GridColumn } from './types.ts'

/** Keeps a cell at its edge of the grid, next to the sticky cells further out. The innermost one casts the shadow. */
export function stickyProps(columns: GridColumn[], index: number) {
  const { sticky, width, grows, title } = columns[index]!
  if (!sticky) return undefined
  const outer = sticky === 'left' ? columns.slice(0, index) : columns.slice(index + 1)
  const offset = outer.reduce((sum, column) => sum + column.width, 0)
  const isInnermost = columns[sticky === 'left' ? index + 1 : index - 1]?.sticky !== sticky
  return {
    style: {
      position: 'var(--stick)' as 'sticky',
      zIndex: 15,
      [sticky]: offset,
      ...(!grows && ({ width, justifySelf: 'end' } as const)),
    },
    'data-stick': sticky,
    // Without a title, it stands over the other columns.
    'data-over': sticky === 'right' && !title ? '' : undefined,
    'data-edge': isInnermost ? sticky : undefined,
  }
}

/**
 * The grid tracks of a row. The spare width belongs to the column that names the record, or else it is before the
 * columns at the right edge.
 */
export function columnTracks(columns: GridColumn[]) {
  const growing =
    columns.find(({ grows }) => grows) ??
    columns.find(({ sticky }, index) => sticky === 'right' && columns[index - 1]?.sticky !== 'right')
  return columns
    .map((column) => (column === growing ? `minmax(${column.width}px, 1fr)` : `${column.width}px`))
    .join(' ')
}

/** The height of the row with the sums, without its line. */
export const FOOTER_REM = 3.25
