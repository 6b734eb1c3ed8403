import type { ReactNode } from 'react'
import css from './MaskGrid.module.css'

interface Props {
  /** Equal columns; without it four, two or one, as there is room. */
  columns?: number
  paddingBottom?: boolean | 'md' | 'lg'
  className?: string
  children?: ReactNode
}

/** The columns in which the fields of a section stand. */
export const MaskGrid = ({ columns, paddingBottom = true, className = '', children }: Props) => (
  <div
    className={`${css.grid} ${className}`}
    style={{ gridTemplateColumns: columns && `repeat(${columns}, minmax(0, 1fr))` }}
    data-bottom={paddingBottom === true ? 'sm' : paddingBottom || undefined}
  >
    {children}
  </div>
)

/** Half a row on phones, two columns, three, all columns, two columns and two rows; the first of its row, with one column or two. */
export type FieldLayout = 'half' | 'wide' | 'long' | 'full' | 'tall' | 'first' | 'firstWide'

export const layoutClass = (layout?: FieldLayout) => (layout ? css[layout] : '')
