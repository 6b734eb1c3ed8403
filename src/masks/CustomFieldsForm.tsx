/*
 * Renders the custom fields of a mask, arranged in collapsible groups with one grid for each
 * subgroup. The definitions come from the mask, the values from the form under `_customFields`.
 * `CustomField` connects the two: it builds the form name, looks up a control by field type and
 * renders it only if the form has a value there. Each control then binds itself to that name and
 * adapts the value for its input.
 */
import { type ComponentType, useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import type { CustomFieldInfo } from '../data/customFieldsContext.ts'
import { useT } from '../i18n/texts.ts'
import { FixedDataPicker } from '../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { CollapsibleSection } from '../ui/CollapsibleSection.tsx'
import { useMaskController } from './binding.tsx'
import { MaskLabeledCheckbox } from './CheckField.tsx'
import css from './CustomFieldsForm.module.css'
import { customFieldFormKey, groupCustomFields } from './customFields.ts'
import { MaskDateTimeInput } from './DateField.tsx'
import { MaskLabeledInput } from './Field.tsx'
import { MaskGrid } from './MaskGrid.tsx'
import { useMask } from './mask.tsx'
import { MaskNumberInput } from './NumberField.tsx'
import { MaskPickerTargetButton } from './PickerField.tsx'

/** The fields that a customer has defined himself, under their captions. */
export function CustomFieldsForm({ columns }: { columns?: number }) {
  const t = useT()
  const { customFields = [] } = useMask()
  // Grouped again only when the definitions change, not on each render.
  const { groups } = useMemo(() => groupCustomFields(customFields), [customFields])
  return groups.map(({ id, name, isDefault, subgroups }) => (
    <CollapsibleSection key={id} defaultOpen title={isDefault ? t('INPUTS.ADDITIONAL_INFORMATION') : name}>
      <div className={css.subgroups}>
        {subgroups.map((subgroup) => (
          <MaskGrid key={subgroup.id} columns={columns} paddingBottom={false}>
            {subgroup.fields.map((field) => (
              <CustomField key={field.id} field={field} />
            ))}
          </MaskGrid>
        ))}
      </div>
    </CollapsibleSection>
  ))
}

interface ControlProps {
  field: CustomFieldInfo
  name: string
}

function CustomField({ field }: { field: CustomFieldInfo }) {
  // Must use the same key function as the code that fills the form, or the field finds no value
  // and stays hidden.
  const name = `_customFields.${customFieldFormKey(field.id)}`
  // Only undefined hides a field; null, `''`, 0 and false all count as present. Since the result
  // is a boolean, typing does not render this component again.
  const isThere = useWatch({ name, compute: (value: unknown) => value !== undefined })
  const Control = customFieldControls[field.fieldType]
  return Control && isThere && <Control field={field} name={name} />
}

/**
 * A field type without an entry yields undefined, and `CustomField` then renders nothing. The
 * controls are function declarations, so they can be used here before they appear.
 */
export const customFieldControls: Partial<Record<string, ComponentType<ControlProps>>> = {
  TEXT: TextControl,
  NUMERIC: NumberControl,
  DATE_TYPE: DateControl,
  CHECK: CheckControl,
  RADIO: ChoiceControl,
  COMBO: SelectControl,
}

function TextControl({ field: { name: label }, name }: ControlProps) {
  const { field } = useMaskController({ name })
  return <MaskLabeledInput {...field} label={label} autoComplete="off" />
}

/**
 * An emptied input is written as 0, so the form keeps a number.
 */
function NumberControl({ field: { name: label }, name }: ControlProps) {
  const { onChange, ...field } = useMaskController({ name }).field
  return <MaskNumberInput {...field} label={label} onChange={(number) => onChange(number ?? 0)} />
}

/**
 * Dates only, without a time, and the input cannot be cleared.
 */
function DateControl({ field: { name: label }, name }: ControlProps) {
  const { field } = useMaskController({ name })
  return <MaskDateTimeInput {...field} dateLabel={label} withTime={false} clearable={false} customFormat="yyyy-MM-dd" />
}

/**
 * Shows null as unticked, but writes a real boolean with the first click.
 */
function CheckControl({ field: { name: label }, name }: ControlProps) {
  const { value, onChange, onBlur, ref } = useMaskController({ name }).field
  return (
    <MaskLabeledCheckbox
      name={name}
      ref={ref}
      label={label}
      checked={!!value}
      onChange={(event) => onChange(event.target.checked)}
      onBlur={onBlur}
    />
  )
}

/**
 * The form holds the text of the chosen option itself. That text is also the React key, so the
 * options of a field must differ. A click can change the choice but not remove it.
 */
function ChoiceControl({ field: { name: label, options }, name }: ControlProps) {
  const { value, onChange, onBlur } = useMaskController({ name }).field
  return (
    <fieldset className={css.choices}>
      <legend>{label}</legend>
      {options.map((option) => (
        <MaskLabeledCheckbox
          key={option}
          control="radio"
          name={name}
          label={option}
          checked={value === option}
          onChange={() => onChange(option)}
          onBlur={onBlur}
        />
      ))}
    </fieldset>
  )
}

/**
 * The picker works with records, the form with plain text, so each option serves as both id and
 * name: `Red` becomes `{ id: 'Red', name: 'Red' }` and is stored as `Red` again. Clearing writes
 * `''` and not undefined, because `CustomField` would hide the field on undefined.
 */
function SelectControl({ field: { name: label, options }, name }: ControlProps) {
  const { value, onChange, required, error } = useMaskController({ name }).field
  return (
    <PickerPopover
      picker={
        <FixedDataPicker
          layout="auto"
          maxItems={5}
          dataSet={options.map((option) => ({ id: option, name: option }))}
          value={value && { id: value, name: value }}
          onChange={(item) => onChange(item?.name ?? '')}
        />
      }
    >
      <MaskPickerTargetButton
        name={name}
        label={label}
        required={required}
        error={error}
        value={value}
        onClear={() => onChange('')}
      />
    </PickerPopover>
  )
}
