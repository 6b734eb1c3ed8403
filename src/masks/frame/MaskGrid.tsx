import type { ComponentProps, ElementType, ReactNode, Ref } from 'react'
import css from './MaskGrid.module.css'

type Size = boolean | 'md' | 'lg'

interface Props {
  /** false: a row of flexible items, or a column if `columns` is at most one. */
  grid?: boolean
  /** The number of equal columns; by default four, two or one, depending on the width. */
  columns?: number
  gridTemplateColumns?: string
  /** The position in a surrounding grid. */
  gridColumn?: string
  paddingTop?: Size
  paddingBottom?: Size
  /** false limits the width to that of the outer grid. */
  fullWidth?: boolean
  as?: ElementType
  asProps?: ComponentProps<'div'>
  className?: string
  ref?: Ref<HTMLDivElement>
  children?: ReactNode
}

const sizeOf = (size: Size) => (size === true ? 'sm' : size || undefined)

/** The grid for the fields of a section. */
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

/**
 * The width and height of a field: half a row on phones, two columns, three, all, two columns and two rows, or the
 * first field of a new row with one column or two.
 */
export type FieldLayout = 'half' | 'wide' | 'long' | 'full' | 'tall' | 'first' | 'firstWide'

export const layoutClass = (layout?: FieldLayout) => (layout ? css[layout] : '')
