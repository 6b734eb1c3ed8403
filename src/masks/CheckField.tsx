import { type TextKey, useT } from '../i18n/texts.ts'
import { LabeledCheckbox, type LabeledCheckboxProps } from '../ui/LabeledCheckbox.tsx'
import { useMaskController } from './binding.tsx'
import css from './CheckField.module.css'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskLabeledCheckbox = withMaskLock(LabeledCheckbox)

export interface CheckFieldProps extends Pick<LabeledCheckboxProps, 'caption' | 'disabled'> {
  name: string
  label: TextKey
  layout?: FieldLayout
  /** What the form holds while the box is ticked, and while it is not. */
  on?: unknown
  off?: unknown
}

export function CheckField({ name, label, layout, on = true, off = false, ...box }: CheckFieldProps) {
  const t = useT()
  const { value, onChange, onBlur, ref } = useMaskController({ name }).field
  return (
    <MaskLabeledCheckbox
      {...box}
      className={layoutClass(layout)}
      name={name}
      ref={ref}
      label={t(label)}
      checked={on === true ? !!value : value === on}
      onChange={(event) => onChange(event.target.checked ? on : off)}
      onBlur={onBlur}
    />
  )
}

export interface ChoiceFieldProps {
  name: string
  /** For screen readers; the choices speak for themselves. */
  label: TextKey
  choices: { value: unknown; label: TextKey; disabled?: boolean }[]
}

/** One of a few choices that are all seen at once. */
export function ChoiceField({ name, label, choices }: ChoiceFieldProps) {
  const t = useT()
  const { value, onChange, onBlur } = useMaskController({ name }).field
  return (
    <div role="radiogroup" aria-label={t(label)} className={css.choices}>
      {choices.map((choice) => (
        <MaskLabeledCheckbox
          key={choice.label}
          control="radio"
          name={name}
          label={t(choice.label)}
          horizontalPadding={false}
          fitContent
          checked={(value ?? choices[0]?.value) === choice.value}
          disabled={choice.disabled || undefined}
          onChange={() => onChange(choice.value)}
          onBlur={onBlur}
        />
      ))}
    </div>
  )
}
