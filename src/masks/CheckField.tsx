/*
 * Binds a labelled checkbox to a form field and translates between the tick and the two values the
 * form holds, which are true and false unless others are given.
 */
import { type TextKey, useT } from '../i18n/texts.ts'
import { LabeledCheckbox, type LabeledCheckboxProps } from '../ui/LabeledCheckbox.tsx'
import { useMaskController } from './binding.tsx'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

/**
 * Wrapped once at module level; wrapping during render would create a new component type and
 * remount the box each time.
 */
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
  // With the default `on`, anything truthy shows as ticked. With another one, only exactly that
  // value does, so an unset field shows unticked.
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
