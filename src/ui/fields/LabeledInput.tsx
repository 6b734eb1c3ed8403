import {
  type ComponentProps,
  type FocusEvent,
  isValidElement,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useId,
} from 'react'
import { FieldTrail, type InputAction } from './FieldTrail.tsx'
import css from './field.module.css'
import { asTyped, enterFromBox, moveInField, selectAll } from './fieldEntry.ts'
import { RequiredMark } from './RequiredMark.tsx'

type NativeInput = Omit<ComponentProps<'input'>, 'value' | 'onClick' | 'children' | 'style' | 'className'>

/** All props of a native input are passed on to it, so the result of a form's `register` can be spread. */
export interface LabeledInputProps extends NativeInput {
  label?: ReactNode
  /** An element replaces the input. */
  value?: string | number | ReactNode
  error?: string
  fieldStyle?: 'fill' | 'underline'
  /** Renders a text area that fills the box or has `minRows`. */
  multiline?: boolean
  /** Renders a text area that grows with its text. */
  multilineWithDynamicHeight?: boolean
  minRows?: number
  maxRows?: number
  /** Selects the whole text when the field receives the focus. */
  selectOnFocus?: boolean
  startAdornment?: ReactNode
  endAdornment?: ReactNode
  actions?: InputAction[]
  onClear?: (input: HTMLInputElement) => void
  iconRight?: ReactNode
  children?: ReactNode
  /** Called for clicks anywhere on the field, and for Enter and Space. */
  onClick?: () => void
  inputOnClick?: (event: MouseEvent<HTMLInputElement>) => void
  inputProps?: ComponentProps<'input'>
  className?: string
  classes?: { input?: string }
  style?: ComponentProps<'div'>['style']
  'data-test-id'?: string
}

export function LabeledInput({
  label,
  required,
  value,
  error,
  disabled,
  fieldStyle,
  multiline,
  multilineWithDynamicHeight: grows,
  minRows,
  maxRows,
  selectOnFocus,
  startAdornment,
  endAdornment,
  actions,
  onClear,
  iconRight,
  children,
  onClick,
  inputOnClick,
  inputProps,
  className,
  classes,
  style,
  'data-test-id': testId,
  ...native
}: LabeledInputProps) {
  const ownId = useId()
  const id = native.id ?? ownId
  const displayed = isValidElement(value)
  const isAddress = native.inputMode === 'email' || native.inputMode === 'url'
  const control = {
    ...(isAddress && asTyped),
    ...native,
    id,
    disabled,
    // The style sheet recognises an empty field by its visible placeholder.
    placeholder: native.placeholder || ' ',
    className: `${css.control} ${classes?.input ?? ''}`,
    'aria-required': required || undefined,
    'aria-invalid': !!error || undefined,
    'aria-describedby': error ? `${id}-error` : native['aria-describedby'],
    onClick: inputOnClick,
    onFocus: (event: FocusEvent<HTMLInputElement>) => {
      native.onFocus?.(event)
      if (selectOnFocus) selectAll(event)
    },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      native.onKeyDown?.(event)
      if (event.defaultPrevented || !(onClick || inputOnClick)) return
      if (event.code === 'Enter' || event.code === 'Space') event.currentTarget.click()
    },
    ...inputProps,
    ...(value !== undefined &&
      !displayed && { value: String(value ?? ''), readOnly: native.readOnly ?? !native.onChange }),
  }
  return (
    <div
      className={`${css.box} ${className ?? ''}`}
      style={style}
      data-test-id={testId}
      data-error={error === undefined ? undefined : ''}
      data-disabled={disabled ? '' : undefined}
      data-underline={fieldStyle === 'underline' ? '' : undefined}
      data-unlabeled={label ? undefined : ''}
      onMouseDown={disabled ? undefined : (event) => enterFromBox(event, document.getElementById(id))}
      onClick={disabled ? undefined : onClick}
      onKeyDown={(event) => moveInField(event, document.getElementById(id))}
    >
      {startAdornment && <span className={css.adornment}>{startAdornment}</span>}
      {displayed ? (
        <div className={css.control}>{value}</div>
      ) : multiline || grows ? (
        <textarea
          {...(control as unknown as ComponentProps<'textarea'>)}
          rows={minRows ?? 1}
          data-grows={grows ? '' : undefined}
          style={{ minHeight: height(minRows), maxHeight: height(maxRows) }}
        />
      ) : (
        <input size={1} {...control} />
      )}
      {label && (
        <label htmlFor={id} className={css.label}>
          {label}
          {required && ' '}
          {required && <RequiredMark />}
        </label>
      )}
      {endAdornment && <span className={css.adornment}>{endAdornment}</span>}
      {(actions || iconRight || onClear) && (
        <FieldTrail
          actions={actions}
          iconRight={iconRight}
          disabled={disabled}
          isAfterField={!disabled && !displayed}
          filled={value !== undefined && value !== null && value !== ''}
          onClear={
            onClear &&
            (() => {
              const input = document.getElementById(id) as HTMLInputElement
              onClear(input)
              input.focus()
            })
          }
        />
      )}
      {children && (
        <span className={css.children} onClick={(event) => event.stopPropagation()}>
          {children}
        </span>
      )}
      {error && (
        <span id={`${id}-error`} className={css.message} title={error}>
          {error}
        </span>
      )}
    </div>
  )
}

/** The height in rem, because a text area that grows with its text ignores `rows`. */
const height = (rows?: number) => rows && `${rows * 1.5 + 1.3125}rem`
