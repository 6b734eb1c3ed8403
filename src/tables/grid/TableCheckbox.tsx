import type { ComponentProps } from 'react'
import css from './grid.module.css'

/** The check box of tables. */
export function TableCheckbox({
  indeterminate = false,
  className = '',
  ...input
}: ComponentProps<'input'> & { indeterminate?: boolean }) {
  return (
    <input
      type="checkbox"
      {...input}
      ref={(element) => {
        if (element) element.indeterminate = indeterminate
      }}
      className={`${css.checkbox} ${className}`}
    />
  )
}
