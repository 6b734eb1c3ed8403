import type { CSSProperties, ReactNode } from 'react'
import css from './MaskGrid.module.css'

interface Props {
  /** The number of equal columns; by default four, or two on narrow screens. Phones always have two. */
  columns?: number
  paddingBottom?: boolean
  className?: string
  children?: ReactNode
}

/** The grid for the fields of a section. */
export const MaskGrid = ({ columns, paddingBottom = true, className = '', children }: Props) => (
  <div
    className={`${css.grid} ${className}`}
    style={{ '--columns': columns } as CSSProperties}
    data-bottom={paddingBottom || undefined}
  >
    {children}
  </div>
)

/**
 * The width and height of a field: half a row on phones, two columns, three, all, two columns and two rows, or the
 * first field of a new row with one column or two.
 */
export type FieldLayout = 'half' | 'wide' | 'long' | 'full' | 'tall' | 'first' | 'firstWide'

export const layoutClass = (layout?: FieldLayout | null) => (layout ? css[layout] : '')
