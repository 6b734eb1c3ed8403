import type { GridColumn } from '../columns.ts'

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
    // A column without a title covers other columns, so its empty cells are hidden.
    'data-over': sticky === 'right' && !title ? '' : undefined,
    'data-edge': isInnermost ? sticky : undefined,
  }
}

/**
 * Returns the grid tracks of a row. Texts take spare width only up to `mostWidth`, because rows with large gaps are
 * hard to read. The rest of the width stays empty before the columns at the right edge.
 */
export function columnTracks(columns: GridColumn[]) {
  const atEdge = columns.find(({ sticky }, index) => sticky === 'right' && columns[index - 1]?.sticky !== 'right')
  return columns
    .map((column) => {
      if (column === atEdge) return `minmax(${column.width}px, 1fr)`
      return column.grows ? `minmax(${column.width}px, ${mostWidth(column)}px)` : `${column.width}px`
    })
    .join(' ')
}

/** The greatest width of a column that takes spare width, in pixels. */
export const mostWidth = ({ names, width }: GridColumn) => Math.max(width, names ? 420 : 336)

/** The height of the row with the sums, without its line. */
export const FOOTER_REM = 3
