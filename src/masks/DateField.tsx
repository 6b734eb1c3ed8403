import { type TextKey, useT } from '../i18n/texts.ts'
import { DateTimeInput } from '../ui/DateTimeInput.tsx'
import { useMaskController } from './binding.tsx'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskDateTimeInput = withMaskLock(DateTimeInput)

export interface DateFieldProps {
  name: string
  label: TextKey
  layout?: FieldLayout
  withTime?: boolean
  clearable?: boolean
  disabled?: boolean
}

export function DateField({ name, label, layout, withTime = false, ...input }: DateFieldProps) {
  const t = useT()
  const { value = null, ...field } = useMaskController({ name }).field
  return (
    <div className={layoutClass(layout)}>
      <MaskDateTimeInput {...input} {...field} value={value} withTime={withTime} dateLabel={t(label)} />
    </div>
  )
}
