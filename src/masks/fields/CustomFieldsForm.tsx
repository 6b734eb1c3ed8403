/*
 * Builds the form section for the custom fields of a record at run time. The definitions come from
 * the mask, are grouped into collapsible sections with one grid for each subgroup, and each field
 * picks its control by `fieldType`. The values live in the form under `_customFields`, so the
 * definition and the value of a field meet only through the name built in `CustomField`.
 */
import { type ComponentType, useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import { useT } from '../../i18n/texts.ts'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { MaskGrid } from '../frame/MaskGrid.tsx'
import { useMask } from '../mask.tsx'
import { useMaskController } from './binding.tsx'
import { CheckField, MaskLabeledCheckbox } from './CheckField.tsx'
import css from './CustomFieldsForm.module.css'
import { customFieldFormKey, groupCustomFields } from './customFields.ts'
import { DateField } from './DateField.tsx'
import { Field } from './Field.tsx'
import { NumberField } from './NumberField.tsx'
import { PickerField } from './PickerField.tsx'

/** The custom fields of the record, grouped by their captions. */
export function CustomFieldsForm({ columns }: { columns?: number }) {
  const t = useT()
  const { customFields = [] } = useMask()
  // Grouping is repeated only when the definitions change, not each time the form renders.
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
  /**
   * The path of the value in the form, not the caption, which is `field.name`.
   */
  name: string
}

/**
 * Draws nothing for a type without a control, or while the form holds no value for the field.
 */
function CustomField({ field }: { field: CustomFieldInfo }) {
  const name = `_customFields.${customFieldFormKey(field.id)}`
  // `compute` reduces the value to a boolean, so typing into the field does not render this
  // component again. Null and an empty text count as present, only undefined does not.
  const isThere = useWatch({ name, compute: (value: unknown) => value !== undefined })
  const Control = customFieldControls[field.fieldType]
  return Control && isThere && <Control field={field} name={name} />
}

/**
 * The caption is passed as `text` because it is part of the field's definition and not a key of
 * the translations.
 */
const calledBy = ({ field, name }: ControlProps) => ({ name, label: { text: field.name } })

/**
 * Partial, so that looking up an unknown type gives undefined, which `CustomField` checks before
 * rendering.
 */
const customFieldControls: Partial<Record<string, ComponentType<ControlProps>>> = {
  TEXT: (control) => <Field {...calledBy(control)} />,
  // A cleared number is stored as 0.
  NUMERIC: (control) => <NumberField {...calledBy(control)} empty={0} />,
  DATE_TYPE: (control) => <DateField {...calledBy(control)} clearable={false} customFormat="yyyy-MM-dd" />,
  CHECK: (control) => <CheckField {...calledBy(control)} />,
  RADIO: ChoiceControl,
  // The form stores the bare option text, while the picker works with objects. The option "Red"
  // becomes an item with "Red" as both id and name, and choosing it stores "Red" again. The empty
  // text is not converted, so it does not appear as an item.
  COMBO: (control) => (
    <PickerField
      {...calledBy(control)}
      picker={<FixedDataPicker layout="auto" maxItems={5} dataSet={control.field.options.map(toItem)} />}
      text={(option) => option}
      toItem={(option) => option && toItem(option)}
      fromItem={(item) => item.name}
      empty=""
    />
  ),
}

/**
 * The text doubles as the id, so options must differ within a field. The table above can use this
 * constant before its definition because its functions run only during rendering.
 */
const toItem = (option: string) => ({ id: option, name: option })

/**
 * Renames the field's `name` to `label`, because `name` is already the form path here. The radio
 * buttons share that path as their name, and the one whose text equals the stored value is
 * checked, so none is checked if the value matches no option.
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
