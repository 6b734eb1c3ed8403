import { useId } from 'react'
import css from './ChoiceGroup.module.css'

interface Props<Value extends string | number> {
  /** The name of the group for screen readers. */
  label: string
  options: readonly { value: Value; title: string }[]
  value: Value
  onChange: (value: Value) => void
}

/** A row of short options, one of which is selected. */
export function ChoiceGroup<Value extends string | number>({ label, options, value, onChange }: Props<Value>) {
  const name = useId()
  return (
    <div role="radiogroup" aria-label={label} className={css.group}>
      {options.map((option) => (
        <label key={option.value} className={css.choice}>
          <input type="radio" name={name} checked={option.value === value} onChange={() => onChange(option.value)} />
          {option.title}
        </label>
      ))}
    </div>
  )
}
