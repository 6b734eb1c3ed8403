import { DateTime } from 'luxon'
import { type ComponentProps, useRef, useState } from 'react'
import { DateFormat } from '../i18n/dates.ts'
import { mergeRefs, setNativeInputValue } from '../lib/dom.ts'
import { TimeInput } from './TimeInput.tsx'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'defaultValue'> {
  label?: string
  value?: DateTime
  /** Gives the day, the seconds and, until another time is chosen, the time. */
  defaultValue: DateTime
  rootClassName?: string
  onClear?: () => void
}

/** A time of a given day. The form sees an input that holds the whole date. */
export function TimeField({
  label,
  value,
  defaultValue,
  disabled,
  className,
  rootClassName,
  onClear,
  ref,
  ...native
}: Props) {
  const stored = useRef<HTMLInputElement>(null)
  const [chosen, setChosen] = useState(defaultValue)
  return (
    <div className={rootClassName}>
      <input
        {...native}
        ref={mergeRefs(stored, ref)}
        type="text"
        hidden
        defaultValue={defaultValue.toFormat(DateFormat.DEFAULT)}
      />
      <TimeInput
        label={label}
        disabled={disabled}
        className={className}
        value={(value ?? chosen).toFormat('HH:mm')}
        onClear={onClear}
        onChange={(event) => {
          const { hour, minute } = DateTime.fromFormat(event.target.value, 'HH:mm')
          const next = defaultValue.set({ hour, minute })
          setChosen(next)
          setNativeInputValue(stored.current, next.toFormat(DateFormat.DEFAULT))
        }}
      />
    </div>
  )
}
