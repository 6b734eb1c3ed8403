import type { ComponentProps } from 'react'
import css from './Checkbox.module.css'

interface CheckboxProps extends Omit<ComponentProps<'input'>, 'type'> {
  /** Some of the items that the checkbox stands for are chosen. */
  indeterminate?: boolean
}

export function Checkbox({ indeterminate = false, className = '', ref, ...input }: CheckboxProps) {
  return (
    <input
      {...input}
      type="checkbox"
      className={`${css.box} ${className}`}
      ref={(element) => {
        if (element) element.indeterminate = indeterminate
        if (typeof ref === 'function') return ref(element)
        if (ref) ref.current = element
      }}
    />
  )
}

/** Only a picture: in the many rows of a list, native checkboxes would take longer to render than the texts. */
export const CheckboxPicture = ({ checked }: { checked: boolean }) => (
  <i className={css.box} data-checked={checked || undefined} />
)

export function Radio({ className = '', ...input }: Omit<ComponentProps<'input'>, 'type'>) {
  return <input {...input} type="radio" className={`${css.box} ${className}`} />
}
