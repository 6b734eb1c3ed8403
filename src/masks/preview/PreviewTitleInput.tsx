import { type ComponentProps, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../fields/binding.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import css from './preview.module.css'
import type { EditEvents } from './useSelfSaving.ts'

interface Props extends ComponentProps<'textarea'> {
  /** The field stays while the user is typing in it, even if a colleague locks the record meanwhile. */
  isInUse: boolean
  /** Shows all lines of a long title. */
  isWhole: boolean
  /** Names the record while it has no title. */
  hint?: string
}

const MaskTitleInput = withMaskLock(function TitleInput({ disabled, isInUse, isWhole, hint, ref, ...input }: Props) {
  if (!disabled || isInUse)
    return (
      <label className={css.editable} data-cut={(!isWhole && input.value) || undefined}>
        <textarea {...input} ref={ref} rows={1} />
      </label>
    )
  const { className, title, value, onClick, ...aria } = input as ComponentProps<'h2'> & { value: string }
  return (
    <h2
      className={className}
      title={title}
      data-disabled=""
      data-invalid={aria['aria-invalid'] || undefined}
      onClick={onClick}
    >
      {value || hint}
    </h2>
  )
})

/** The editable title of the record. Enter saves it, Escape removes what was just typed, or a refused title. */
export function PreviewTitleInput({ name, hint, ...events }: Pick<Props, 'hint'> & { name: string } & EditEvents) {
  const { field, formState } = useMaskController({ name })
  const { value, onChange, ref, error } = field
  const t = useT()
  const placeholder = hint || t('COMMON.TITLE')
  const [isInUse, setInUse] = useState(false)
  // Does not shrink after typing: the fields below would move away from the click that leaves the title.
  const [isWhole, setWhole] = useState(false)
  const stored = formState.defaultValues?.[name]
  /** The title that was not stored yet when the user returned to it. */
  const unsaved = useRef<string>(undefined)
  return (
    <MaskTitleInput
      {...events}
      isInUse={isInUse}
      isWhole={isWhole}
      hint={hint}
      ref={ref}
      name={name}
      className={css.title}
      autoComplete="off"
      placeholder={placeholder}
      aria-label={value || placeholder}
      aria-invalid={!!error}
      title={error ?? value}
      value={value ?? ''}
      // Pasted line breaks become blanks, unless the title is a whole text, as that of a document can be.
      onChange={({ target }) =>
        onChange(/\n/.test(value ?? '') ? target.value : target.value.replace(/\s*\n\s*/g, ' '))
      }
      onFocus={(event) => {
        setInUse(true)
        setWhole(true)
        unsaved.current = value === stored ? undefined : value
        events.onFocus(event)
      }}
      onBlur={(event) => {
        setInUse(false)
        // Shows the beginning of a long title again.
        event.currentTarget.scrollTop = 0
        events.onBlur()
      }}
      onKeyDown={(event) => {
        const { key, currentTarget } = event
        if (key !== 'Escape' && key !== 'Enter') return
        // A title has no line breaks, although a long one is shown on two lines.
        event.preventDefault()
        const isRefused = error && value === unsaved.current
        if (key === 'Escape') onChange(isRefused ? stored : (unsaved.current ?? stored))
        currentTarget.blur()
      }}
    />
  )
}
