import { useRef, useState } from 'react'
import { useController } from 'react-hook-form'
import { readTime } from '../../i18n/dates.ts'
import { useLanguage } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import { momentOfStamp } from './stamps.ts'
import css from './TimeCardDayDetails.module.css'
import { type EditedStamp, useStampEditor } from './useStampEditor.tsx'

interface Props extends EditedStamp {
  isProposed: boolean
  disabled: boolean
}

/** The time of a stamp. A changed time is saved when the user leaves the field; Escape restores the previous one. */
export function StampTime({ isProposed, disabled, ...edited }: Props) {
  const { stamp, label, day, place } = edited
  const locale = useLanguage()
  const { form, editor, saveTyped } = useStampEditor(edited)
  const { field, fieldState } = useController({ control: form.control, name: 'time' })
  const stored: string = editor.getState().stored.time
  const before = useRef(stored)
  const [restarts, setRestarts] = useState(0)
  /** A new stamp has the focus, unless the user has continued elsewhere while it was being saved. */
  const [isNew] = useState(() => isProposed && document.activeElement === document.body)
  const moment = momentOfStamp(readTime(field.value), stamp.at, place)
  const within = useFocusWithin({
    onEnter: () => {
      before.current = field.value
      editor.comeBack('time')
    },
    onLeave: () => void saveTyped(),
  })
  return (
    <div
      className={css.time}
      {...within}
      onKeyDownCapture={(event) => {
        const text = event.currentTarget.querySelector('input')?.value
        if (event.key !== 'Escape' || text === stored) return
        event.stopPropagation()
        // A time that could not be saved yet stays. A second Escape discards it.
        field.onChange(text === before.current ? stored : before.current)
        setRestarts(restarts + 1)
      }}
    >
      <TimeInput
        // A new key creates a new input, because the old one would keep a half-typed time.
        key={restarts}
        autoFocus={isNew || restarts > 0}
        // The end of a night shift is on another day.
        label={moment.toISODate() === day ? label : `${label} (${moment.setLocale(locale).toFormat('ccc')})`}
        value={field.value}
        isProposed={isProposed && field.value === stored}
        disabled={disabled}
        // The field is narrow and cuts off the end.
        error={[editor.isContested() && stored, fieldState.error?.message].filter(Boolean).join(' | ') || undefined}
        onChange={({ target }) => field.onChange(target.value)}
      />
    </div>
  )
}
