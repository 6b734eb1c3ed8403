import type { ComponentProps, ReactNode } from 'react'
import text from '../look/text.module.css'
import css from './Checkbox.module.css'
import { Checkbox, Radio } from './Checkbox.tsx'

export interface LabeledCheckboxProps extends Omit<ComponentProps<'input'>, 'type'> {
  label?: ReactNode
  caption?: ReactNode
  control?: 'checkbox' | 'radio'
  /** Space at the sides, and above and below. */
  horizontalPadding?: boolean
  bold?: boolean
  icon?: ReactNode
  fitContent?: boolean
}

export function LabeledCheckbox({
  label,
  caption,
  control = 'checkbox',
  horizontalPadding = true,
  bold,
  icon,
  fitContent,
  title,
  className = '',
  checked,
  defaultChecked,
  ...input
}: LabeledCheckboxProps) {
  const Control = control === 'radio' ? Radio : Checkbox
  return (
    <label
      title={title}
      className={`${css.label} ${className}`}
      data-tall={horizontalPadding ? '' : undefined}
      data-fit={fitContent ? '' : undefined}
    >
      <Control
        // A native control reads its default only once, so a new default needs a new control.
        key={String(defaultChecked)}
        {...input}
        checked={checked}
        defaultChecked={defaultChecked}
      />
      {icon}
      {/* Clicks on the label leave the focus in the field in which the user is typing. */}
      <span className={css.text} data-bold={bold ? '' : undefined} onMouseDown={(event) => event.preventDefault()}>
        {label}
        {caption && <span className={`${css.caption} ${text.caption}`}> {caption}</span>}
      </span>
    </label>
  )
}
