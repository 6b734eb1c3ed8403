import { DateTimeInput } from '../../ui/fields/DateTimeInput.tsx'
import type { SectionFormat } from '../../ui/fields/sectionFormat.ts'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

export const MaskDateTimeInput = withMaskLock(DateTimeInput)

export interface DateFieldProps {
  name: string
  label: Label
  layout?: FieldLayout
  withTime?: boolean
  /** The value is a moment, although only its day is shown. */
  isMoment?: boolean
  /** Decides which year a partly typed date gets; by default the next such day, or a recent one. */
  dateSections?: SectionFormat
  clearable?: boolean
  /** The format of the stored text. */
  customFormat?: string
  disabled?: boolean
}

export function DateField({
  name,
  label,
  withTime = false,
  layout = withTime ? undefined : 'half',
  ...input
}: DateFieldProps) {
  const { value = null, onChange, ...field } = useMaskController({ name }).field
  return (
    <div className={layoutClass(layout)}>
      <MaskDateTimeInput
        {...input}
        {...field}
        value={value}
        // An empty text is no date for the server.
        onChange={({ target }) => onChange(target.value || null)}
        withTime={withTime}
        dateLabel={useLabel(label)}
      />
    </div>
  )
}
