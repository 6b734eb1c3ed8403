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
import { selectAll } from './fieldEntry.ts'
import { RequiredMark } from './RequiredMark.tsx'

type NativeInput = Omit<ComponentProps<'input'>, 'value' | 'onClick' | 'children' | 'style' | 'className'>

/** Everything a native input takes goes to it, so `register` of a form spreads straight in. */
export interface LabeledInputProps extends NativeInput {
  label?: ReactNode
  /** An element is shown in place of the input. */
  value?: string | number | ReactNode
  error?: string
  fieldStyle?: 'fill' | 'underline'
  textColor?: 'text01' | 'text02' | 'text03'
  /** A text area that fills the height of the box, or has `minRows`. */
  multiline?: boolean
  /** A text area that grows with its text. */
  multilineWithDynamicHeight?: boolean
  minRows?: number
  maxRows?: number
  /** On entry by click, tap or key all of the text is selected. */
  selectOnFocus?: boolean
  startAdornment?: ReactNode
  endAdornment?: ReactNode
  actions?: InputAction[]
  onClear?: (input: HTMLInputElement) => void
  iconRight?: ReactNode
  children?: ReactNode
  /** A click anywhere on the field; Enter and Space click too. */
  onClick?: () => void
  inputOnClick?: (event: MouseEvent<HTMLInputElement>) => void
  inputProps?: ComponentProps<'input'>
  className?: string
  wrapperClassName?: string
  classes?: { input?: string; actions?: string }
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
  textColor,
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
  wrapperClassName,
  classes,
  style,
  'data-test-id': testId,
  ...native
}: LabeledInputProps) {
  const ownId = useId()
  const id = native.id ?? ownId
  const displayed = isValidElement(value)
  const control = {
    ...native,
    id,
    disabled,
    // The style sheet tells an empty field by its visible placeholder.
    placeholder: native.placeholder || ' ',
    className: `${css.control} ${classes?.input ?? ''}`,
    style: textColor && { color: `var(--${textColor})` },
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
      className={`${css.box} ${className ?? ''} ${wrapperClassName ?? ''}`}
      style={style}
      data-test-id={testId}
      data-error={error === undefined ? undefined : ''}
      data-disabled={disabled ? '' : undefined}
      data-underline={fieldStyle === 'underline' ? '' : undefined}
      data-unlabeled={label ? undefined : ''}
      onClick={disabled ? undefined : onClick}
    >
      {startAdornment && <span className={css.adornment}>{startAdornment}</span>}
      {displayed ? (
        <div className={css.control}>{value}</div>
      ) : multiline || grows ? (
        <textarea
          {...(control as unknown as ComponentProps<'textarea'>)}
          rows={minRows ?? 1}
          data-grows={grows ? '' : undefined}
          data-stretch={multiline && !minRows ? '' : undefined}
          style={{ ...control.style, minHeight: height(minRows), maxHeight: height(maxRows) }}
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

/** A text area as high as its text knows nothing of rows. */
const height = (rows?: number) => rows && `${rows * 1.5 + 1.3125}rem`
