/*
 * Binds a checkbox to a form field and translates between the tick and the two values that the
 * form stores.
 */
import { LabeledCheckbox, type LabeledCheckboxProps } from '../../ui/fields/LabeledCheckbox.tsx'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

/**
 * Created once at module level, because a wrapper created during rendering would be a new
 * component each time and lose its state.
 */
export const MaskLabeledCheckbox = withMaskLock(LabeledCheckbox)

export interface CheckFieldProps extends Pick<LabeledCheckboxProps, 'caption' | 'disabled' | 'icon' | 'title'> {
  name: string
  label: Label
  layout?: FieldLayout
  /** The values for a ticked and an unticked box. */
  on?: unknown
  /**
   * With `on` "Y" and `off` "N", unticking stores "N".
   */
  off?: unknown
}

/**
 * With the default `on`, every truthy value ticks the box. With another `on` only that exact value
 * does, because an `off` such as "N" is truthy too.
 */
export function CheckField({ name, label, layout, on = true, off = false, ...box }: CheckFieldProps) {
  const { value, onChange, onBlur, ref } = useMaskController({ name }).field
  return (
    <MaskLabeledCheckbox
      {...box}
      className={layoutClass(layout)}
      name={name}
      ref={ref}
      label={useLabel(label)}
      checked={on === true ? !!value : value === on}
      onChange={(event) => onChange(event.target.checked ? on : off)}
      onBlur={onBlur}
    />
  )
}
