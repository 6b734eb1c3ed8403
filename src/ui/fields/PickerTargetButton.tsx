import {
  createContext,
  type FocusEventHandler,
  type KeyboardEvent as KeyEvent,
  type ReactNode,
  type Ref,
  type RefCallback,
  use,
  useId,
  useImperativeHandle,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { useT } from '../../i18n/texts.ts'
import { isLetter, isPasting } from '../../lib/keys.ts'
import text from '../look/text.module.css'
import { FieldTrail, type InputAction } from './FieldTrail.tsx'
import css from './field.module.css'
import { useOpenEntry } from './openEntry.ts'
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

/** A search that the user has confirmed before it was answered. */
interface OpenSearch {
  text: string
  /** Why nothing could be chosen. Undefined until the answer arrives. */
  mistake?: string
}
export type ShowOpenSearch = (search?: OpenSearch) => void

/** Gives the picker of a field the function that shows an open search in place of the value. */
export const OpenSearchContext = createContext<RefCallback<ShowOpenSearch> | undefined>(undefined)

/** A new value replaces the text of a search that has found nothing. */
function useOpenSearch(value: ReactNode, field: Pick<PickerTargetButtonProps, 'name' | 'label'>) {
  const [open, setOpen] = useState<OpenSearch & { value: ReactNode }>()
  useImperativeHandle(use(OpenSearchContext), () => (search) => setOpen(search && { ...search, value }), [value])
  useOpenEntry(field, open?.text, !open?.mistake)
  if (open && open.value !== value && typeof value !== 'object') setOpen(undefined)
  return [open, () => setOpen(undefined)] as const
}

/** A field that opens a picker instead of taking typed text. Typing a letter opens it, too, and starts its search. */
export function PickerTargetButton({
  label,
  number,
  required,
  value: chosen,
  placeholder,
  error: givenError,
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
  const t = useT()
  const id = useId()
  const [search, endSearch] = useOpenSearch(chosen, { name, label })
  const value = search?.text ?? chosen
  const error = search?.mistake ?? givenError
  const filled = value !== undefined && value !== null && value !== ''
  const clear =
    onClear &&
    (() => {
      endSearch()
      onClear(document.getElementById(id)?.parentElement as HTMLElement)
    })
  return (
    <div
      ref={ref}
      className={`${css.box} ${className}`}
      data-test-id={testId}
      data-error={error === undefined ? undefined : ''}
      data-disabled={disabled ? '' : undefined}
      data-underline={fieldStyle === 'underline' ? '' : undefined}
      data-unlabeled={label ? undefined : ''}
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
        aria-describedby={error ? `${id}-error` : undefined}
        onClick={onClick}
        onFocus={onFocus}
        onBlur={onBlur}
        onKeyDown={(event) => {
          if (filled && (event.key === 'Delete' || event.key === 'Backspace')) clear?.()
          if (onClick && (isLetter(event) || isPasting(event))) openWith(event, onClick)
        }}
      />
      {filled && !search && startAdornment && <span className={css.adornment}>{startAdornment}</span>}
      <div
        className={`${css.control} ${css.value}`}
        data-empty={filled || (label && placeholder) ? undefined : ''}
        data-grows={multiline && filled ? '' : undefined}
      >
        <div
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
        <FieldTrail actions={actions} iconRight={iconRight} disabled={disabled} filled={filled} onClear={clear} />
      )}
      {error && (
        <span id={`${id}-error`} className={css.message} title={error}>
          {error}
        </span>
      )}
      {/* A form does not save while an input has a custom validity. Buttons cannot have one. */}
      {search && (
        <input
          hidden
          defaultValue={search.text}
          ref={(input) => input?.setCustomValidity(search.mistake ?? t('COMMON.LOADING'))}
        />
      )}
    </div>
  )
}

/**
 * Opens the picker before the browser writes the letter, so that the search field receives it. Any other element that
 * has the focus then, such as a list without a search field, receives the key.
 */
function openWith(event: KeyEvent, open: () => void) {
  flushSync(open)
  const focused = document.activeElement
  if (!focused || focused === event.currentTarget || focused.matches('input, textarea')) return
  const isUnused = focused.dispatchEvent(new KeyboardEvent('keydown', event.nativeEvent))
  if (!isUnused) event.preventDefault()
}
