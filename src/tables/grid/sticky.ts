import type { GridColumn } from './types.ts'

/** Keeps a cell at its edge of the grid, beside the sticky cells further out; the innermost throws the shadow. */
export function stickyProps(columns: GridColumn[], index: number) {
  const { sticky } = columns[index]!
  if (!sticky) return undefined
  const [outer, next] =
    sticky === 'left' ? [columns.slice(0, index), columns[index + 1]] : [columns.slice(index + 1), columns[index - 1]]
  const offset = outer.reduce((sum, column) => sum + column.width, 0)
  return {
    style: { position: 'sticky', zIndex: 15, [sticky]: offset } as const,
    'data-edge': next?.sticky === sticky ? undefined : sticky,
  }
}
