import { type FocusEventHandler, type ReactNode, type Ref, useId } from 'react'
import text from '../look/text.module.css'
import { FieldTrail, type InputAction } from './FieldTrail.tsx'
import css from './field.module.css'
import { moveInField, openByTyping } from './fieldEntry.ts'
import { useFieldSearch } from './openSearch.ts'
import { RequiredMark } from './RequiredMark.tsx'

export interface PickerTargetButtonProps {
  label?: ReactNode
  /** The number of the chosen record. It is shown after the label, or after the value if that stands beside it. */
  number?: ReactNode
  required?: boolean
  /** Can contain buttons, such as chips with a remove button. */
  value?: ReactNode
  /** Shown if there is no value; by default the label is shown. */
  placeholder?: string
  error?: string
  /** Shown below the field, unless there is an error. */
  note?: string
  disabled?: boolean
  name?: string
  autoFocus?: boolean
  /** Grows with its value. */
  multiline?: boolean
  fieldStyle?: 'fill' | 'underline'
  startAdornment?: ReactNode
  children?: ReactNode
  actions?: InputAction[]
  /** Also called for Delete and Backspace. */
  onClear?: (box: HTMLElement) => void
  iconRight?: ReactNode
  onClick?: () => void
  onFocus?: FocusEventHandler<HTMLButtonElement>
  onBlur?: FocusEventHandler<HTMLButtonElement>
  className?: string
  /** The box of the field, as an anchor for the picker. */
  ref?: Ref<HTMLDivElement>
  'data-test-id'?: string
}

/** A field that opens a picker instead of taking typed text. Typing a letter opens it, too, and starts its search. */
export function PickerTargetButton({
  label,
  number,
  required,
  value: chosen,
  placeholder,
  error: givenError,
  note,
  disabled,
  name,
  autoFocus,
  multiline,
  fieldStyle,
  startAdornment,
  children,
  actions,
  onClear,
  iconRight,
  onClick,
  onFocus,
  onBlur,
  className = '',
  ref,
  'data-test-id': testId,
}: PickerTargetButtonProps) {
  const id = useId()
  const [search, endSearch] = useFieldSearch({ name, label })
  const value = search?.isAdded ? withText(chosen, search.text) : (search?.text ?? chosen)
  const error = search?.mistake ?? givenError
  const message = error || (search ? undefined : note)
  const filled = value !== undefined && value !== null && value !== ''
  const clearValue = search?.isAdded ? () => {} : onClear
  const clear =
    clearValue &&
    (() => {
      endSearch()
      clearValue(document.getElementById(id)?.parentElement as HTMLElement)
    })
  /** Chips, too, are reached with the arrow keys. */
  const leaveToArrowKeys = (shown: HTMLElement | null) => {
    for (const part of shown?.querySelectorAll<HTMLElement>('a, button') ?? []) part.tabIndex = disabled ? 0 : -1
  }
  return (
    <div
      ref={ref}
      className={`${css.box} ${className}`}
      data-test-id={testId}
      data-error={error === undefined ? undefined : ''}
      data-disabled={disabled ? '' : undefined}
      data-underline={fieldStyle === 'underline' ? '' : undefined}
      data-unlabeled={label ? undefined : ''}
      onKeyDown={(event) => moveInField(event, document.getElementById(id))}
    >
      {/* The button is below the value, because the value can contain buttons. */}
      <button
        type="button"
        id={id}
        name={name}
        className={css.target}
        disabled={disabled}
        // biome-ignore lint/a11y/noAutofocus: the caller knows where typing starts
        autoFocus={autoFocus}
        aria-haspopup="dialog"
        aria-labelledby={`${id}-label ${id}-value`}
        aria-invalid={!!error || undefined}
        aria-describedby={message ? `${id}-message` : undefined}
        onClick={onClick}
        onFocus={onFocus}
        onBlur={onBlur}
        onKeyDown={(event) => {
          if (filled && (event.key === 'Delete' || event.key === 'Backspace')) clear?.()
          if (onClick) openByTyping(event, onClick)
        }}
      />
      {filled && !search && startAdornment && <span className={css.adornment}>{startAdornment}</span>}
      <div
        className={`${css.control} ${css.value}`}
        data-empty={filled || (label && placeholder) ? undefined : ''}
        data-grows={multiline && filled ? '' : undefined}
      >
        <div
          ref={typeof value === 'object' ? leaveToArrowKeys : undefined}
          id={`${id}-value`}
          data-test-id="picker-target-button-value"
          className={multiline ? undefined : text.ellipsis}
          title={typeof value === 'string' ? value : undefined}
        >
          {filled ? value : <span className={text.muted}>{placeholder}</span>}
        </div>
        {filled && !search && number && <span className={css.numberBehind}>{number}</span>}
      </div>
      {label && (
        <span id={`${id}-label`} className={css.label}>
          {label}
          {filled && !search && number && <span className={css.number}>&nbsp;{number}</span>}
          {required && ' '}
          {required && <RequiredMark />}
        </span>
      )}
      {children && <span className={css.above}>{children}</span>}
      {(actions || iconRight || clear) && (
        <FieldTrail
          actions={actions}
          iconRight={iconRight}
          disabled={disabled}
          isAfterField={!disabled}
          filled={filled}
          onClear={clear}
        />
      )}
      {message && (
        <span id={`${id}-message`} className={css.message} title={message}>
          {message}
        </span>
      )}
    </div>
  )
}

const withText = (chosen: ReactNode, text: string) => (
  <>
    {chosen} {text}
  </>
)
