import { DateTimeInput } from '../ui/DateTimeInput.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskDateTimeInput = withMaskLock(DateTimeInput)

export interface DateFieldProps {
  name: string
  label: Label
  layout?: FieldLayout
  withTime?: boolean
  clearable?: boolean
  /** The pattern of the stored text. */
  customFormat?: string
  disabled?: boolean
}

export function DateField({ name, label, layout, withTime = false, ...input }: DateFieldProps) {
  const { value = null, ...field } = useMaskController({ name }).field
  return (
    <div className={layoutClass(layout)}>
      <MaskDateTimeInput {...input} {...field} value={value} withTime={withTime} dateLabel={useLabel(label)} />
    </div>
  )
}
