import type { ComponentProps, ElementType, ReactNode, Ref } from 'react'
import css from './MaskGrid.module.css'

type Size = boolean | 'md' | 'lg'

interface Props {
  /** False: a row of flexible items, or a column when there is at most one column. */
  grid?: boolean
  /** Equal columns; without it four, two or one, as there is room. */
  columns?: number
  gridTemplateColumns?: string
  /** Where the grid itself stands in another one. */
  gridColumn?: string
  paddingTop?: Size
  paddingBottom?: Size
  /** False keeps it as narrow as the outer measure. */
  fullWidth?: boolean
  as?: ElementType
  asProps?: ComponentProps<'div'>
  className?: string
  ref?: Ref<HTMLDivElement>
  children?: ReactNode
}

const sizeOf = (size: Size) => (size === true ? 'sm' : size || undefined)

/** The columns in which the fields of a section stand. */
export function MaskGrid({
  grid = true,
  columns,
  gridTemplateColumns = grid && columns ? `repeat(${columns}, minmax(0, 1fr))` : undefined,
  gridColumn,
  paddingTop = false,
  paddingBottom = true,
  fullWidth = true,
  as: Element = 'div',
  asProps,
  className = '',
  ref,
  children,
}: Props) {
  return (
    <Element
      {...asProps}
      ref={ref}
      className={`${css.grid} ${className}`}
      style={{ gridTemplateColumns, gridColumn, ...asProps?.style }}
      data-flex={grid ? undefined : columns !== undefined && columns <= 1 ? 'column' : 'row'}
      data-top={sizeOf(paddingTop)}
      data-bottom={sizeOf(paddingBottom)}
      data-narrow={fullWidth ? undefined : ''}
    >
      {children}
    </Element>
  )
}

/** Half a row on phones, two columns, three, all columns, two columns and two rows; the first of its row, with one column or two. */
export type FieldLayout = 'half' | 'wide' | 'long' | 'full' | 'tall' | 'first' | 'firstWide'

export const layoutClass = (layout?: FieldLayout) => (layout ? css[layout] : '')
