import type { ReactNode } from 'react'
import css from './MaskGrid.module.css'

interface Props {
  /** The number of equal columns; by default four, two or one, depending on the width. */
  columns?: number
  paddingBottom?: boolean | 'md' | 'lg'
  className?: string
  children?: ReactNode
}

/** The grid for the fields of a section. */
export const MaskGrid = ({ columns, paddingBottom = true, className = '', children }: Props) => (
  <div
    className={`${css.grid} ${className}`}
    style={{ gridTemplateColumns: columns && `repeat(${columns}, minmax(0, 1fr))` }}
    data-bottom={paddingBottom === true ? 'sm' : paddingBottom || undefined}
  >
    {children}
  </div>
)

/**
 * The width and height of a field: half a row on phones, two columns, three, all, two columns and two rows, or the
 * first field of a new row with one column or two.
 */
export type FieldLayout = 'half' | 'wide' | 'long' | 'full' | 'tall' | 'first' | 'firstWide'

export const layoutClass = (layout?: FieldLayout) => (layout ? css[layout] : '')
