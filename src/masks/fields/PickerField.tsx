import { cloneElement, type ReactElement, type ReactNode } from 'react'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { PickerTargetButton, type PickerTargetButtonProps } from '../../ui/fields/PickerTargetButton.tsx'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useIdRules, useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

export const MaskPickerTargetButton = withMaskLock(PickerTargetButton)

export interface PickerFieldProps
  extends Pick<PickerTargetButtonProps, 'actions' | 'autoFocus' | 'disabled' | 'iconRight' | 'note' | 'required'> {
  name: string
  label: Label
  layout?: FieldLayout
  /** Any picker. It receives `value` and `onChange`. */
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own type of item
  picker: ReactElement<any>
  /** Returns the text of the chosen value; by default its name. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  text?: (value: any) => ReactNode
  /** Shown before the text: the picture of a user, the colour of a status. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  mark?: (value: any) => ReactNode
  /** Returns the record's number that users know. It is shown after the label. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  number?: (value: any) => ReactNode
  /** The value after clearing the field. Without it the field cannot be cleared. */
  empty?: unknown
  /** Convert between the stored value and the picked item if they differ, for example a name and a record. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  toItem?: (value: any) => unknown
  // biome-ignore lint/suspicious/noExplicitAny: as above
  fromItem?: (item: any) => unknown
  /** Shown below the picker, with other ways to choose an item. It also receives `onChange`. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  footer?: ReactElement<any>
}

const itself = (value: unknown) => value

/** A form field that opens a picker. */
export function PickerField({
  name,
  label,
  layout,
  picker,
  text = nameOf,
  mark,
  number,
  empty,
  toItem = itself,
  fromItem = itself,
  footer,
  ...target
}: PickerFieldProps) {
  const title = useLabel(label)
  const { value, onChange, required, error, placeholder } = useMaskController({ name }).field
  const ofId = useIdRules(name)
  const choose = (item: unknown) => onChange(item === null ? (empty ?? null) : fromItem(item))
  return (
    <PickerPopover
      footer={footer && cloneElement(footer, { onChange: choose })}
      picker={cloneElement(picker, { value: toItem(value), onChange: choose, clearable: empty !== undefined })}
    >
      {({ ref, onClick }) => (
        <MaskPickerTargetButton
          required={required || ofId.required}
          {...target}
          ref={ref}
          className={layoutClass(layout)}
          name={name}
          label={title}
          number={value ? number?.(value) : undefined}
          error={error ?? ofId.error}
          startAdornment={value ? mark?.(value) : undefined}
          value={text(value) || undefined}
          placeholder={placeholder}
          onClick={onClick}
          onClear={empty === undefined ? undefined : () => onChange(empty)}
        />
      )}
    </PickerPopover>
  )
}

const nameOf = (value: { name?: string } | null | undefined) => value?.name
