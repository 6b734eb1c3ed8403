import { useRef } from 'react'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { type Label, useLabel } from '../../masks/fields/label.ts'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { durationSections } from '../../ui/fields/durationSections.ts'
import { SectionInput, type SectionInputProps } from '../../ui/fields/SectionInput.tsx'
import { formatMinutes, parseDurationText } from '../hours.ts'

/** An input for hours and minutes, such as 01:30. */
const DurationInput = (props: SectionInputProps) => <SectionInput {...props} format={durationSections} />
const MaskDurationInput = withMaskLock(DurationInput)

interface Props {
  name: string
  label: Label
  /** The form's value is in hours instead of minutes. */
  inHours?: boolean
  autoFocus?: boolean
  /** Called when the user leaves the field after typing into it. */
  onLeave?: () => void
}

export function DurationField({ name, label, inHours, autoFocus, onLeave }: Props) {
  const { value, onChange, onBlur, ...field } = useMaskController({ name }).field
  const unit = inHours ? 60 : 1
  const isTyped = useRef(false)
  return (
    <MaskDurationInput
      {...field}
      className={layoutClass('half')}
      autoFocus={autoFocus}
      label={useLabel(label)}
      value={formatMinutes(Number(value ?? 0) * unit)}
      onChange={({ target }) => {
        isTyped.current = true
        onChange(parseDurationText(target.value) / unit)
      }}
      onBlur={() => {
        onBlur()
        if (isTyped.current) onLeave?.()
        isTyped.current = false
      }}
    />
  )
}
