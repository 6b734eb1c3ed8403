/*
 * Draws the custom fields of one position as collapsible groups and turns each edit into a new
 * customFieldList. For each field, valueOf finds what to show and the editors table picks the
 * input by field type. The input hands its new value to withValue, which builds the complete list
 * that goes to onEdit. Text and number fields call onLeave on blur, while dates, checkboxes and
 * choices call it right after the change, because picking one already finishes the value.
 */
import { type ReactNode, useMemo } from 'react'
import { customFieldValue, storedCustomValue } from '../../data/customFields.tsx'
import { type CustomFieldInfo, useCustomFieldsContext } from '../../data/customFieldsContext.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { defaultCustomFieldValue, groupCustomFields } from '../../masks/fields/customFields.ts'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { DateTimeInput } from '../../ui/fields/DateTimeInput.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { Unreadable } from '../grid/unreadable.ts'
import { PositionNumber } from './PositionNumber.tsx'
import css from './positions.module.css'

interface Props {
  position: AnyRecord
  disabled: boolean
  onEdit: (values: Record<string, unknown>) => void
  /** Called when the user has finished a value. */
  onLeave: () => void
}

/** The custom fields of positions, in their groups. */
export function PositionCustomFields({ position, disabled, onEdit, onLeave }: Props) {
  const t = useT()
  const { customFields } = useCustomFieldsContext()
  const { groups } = useMemo(() => groupCustomFields(customFields), [customFields])
  // A position without a list gets no custom fields at all. The return has to stay below the
  // hooks, which must run in the same order on each render.
  if (!position.customFieldList) return null
  return groups.map(({ id, name, isDefault, subgroups }) => (
    <CollapsibleSection key={id} defaultOpen title={isDefault ? t('INPUTS.ADDITIONAL_INFORMATION') : name}>
      {subgroups.map((subgroup) => (
        // Each position has its own fields, so that a typed text that is no value does not stay for the next one.
        <div key={`${position.key} ${subgroup.id}`} className={css.fields}>
          {subgroup.fields.map((field) =>
            editors[field.fieldType]?.({
              field,
              value: valueOf(position, field),
              disabled,
              onChange: (value) => onEdit({ customFieldList: withValue(position.customFieldList, field, value) }),
              onLeave,
            }),
          )}
        </div>
      ))}
    </CollapsibleSection>
  ))
}

/**
 * Looks at the stored value first, so that a text the user typed wrongly comes back as the
 * Unreadable it is and does not pass through customFieldValue. A field with neither gets the
 * default for its type.
 */
function valueOf(position: AnyRecord, field: CustomFieldInfo) {
  const stored: unknown = storedCustomValue(position, field)
  if (stored instanceof Unreadable) return stored
  return customFieldValue(position, field) ?? defaultCustomFieldValue(field.fieldType)
}

/** Replaces one value. The server expects the whole list, with values as JSON. */
function withValue(list: AnyRecord[], { id }: CustomFieldInfo, value: unknown) {
  // Copies just key and value into new objects, so the position's own list stays unchanged and
  // other properties of an entry are not sent along.
  const entries = list.map(({ key, value }) => ({ key, value }))
  // An Unreadable stays an object, since valueOf recognises it by its class. Other values become
  // JSON: the text abc is stored with its quotes, a ticked box as true.
  const entry = { key: Number(id), value: value instanceof Unreadable ? value : JSON.stringify(value) }
  // Both sides are compared as strings, so key 9 matches id "9". With keys 7 and 9, id 9 gives
  // place 1 and is replaced there, while id 12 gives -1 and is appended.
  const at = entries.findIndex(({ key }) => String(key) === String(id))
  return at < 0 ? [...entries, entry] : entries.with(at, entry)
}

interface EditorProps {
  field: CustomFieldInfo
  // biome-ignore lint/suspicious/noExplicitAny: each type of field has its own type of value
  value: any
  disabled: boolean
  onChange: (value: unknown) => void
  onLeave: () => void
}

/**
 * These are plain functions called while the parent renders, not components, so they must not use
 * hooks, and each sets the key of its own element. A field type without an entry here shows
 * nothing.
 */
const editors: Partial<Record<string, (props: EditorProps) => ReactNode>> = {
  TEXT: ({ field, value, disabled, onChange, onLeave }) => (
    <LabeledInput
      key={field.id}
      label={field.name}
      value={value}
      disabled={disabled}
      onChange={(event) => onChange(event.currentTarget.value)}
      onBlur={onLeave}
    />
  ),
  // The value goes on unchanged, as PositionNumber handles an Unreadable itself. The date editor
  // below has to split it into an empty value and a wrong text.
  NUMERIC: ({ field, value, disabled, onChange, onLeave }) => (
    <PositionNumber
      key={field.id}
      label={field.name}
      value={value}
      disabled={disabled}
      onEdit={onChange}
      onBlur={onLeave}
    />
  ),
  DATE_TYPE: ({ field, value, disabled, onChange, onLeave }) => (
    <div key={field.id}>
      <DateTimeInput
        withTime={false}
        clearable={false}
        customFormat="yyyy-MM-dd"
        dateLabel={field.name}
        value={value instanceof Unreadable ? '' : value}
        wrongText={value instanceof Unreadable ? value.text : undefined}
        disabled={disabled}
        onChange={(event) => {
          onChange(event.currentTarget.value)
          onLeave()
        }}
        onWrongText={(text) => {
          // Only a non-empty text is wrapped, so clearing the wrong text also ends the unreadable
          // state.
          onChange(text && new Unreadable(text))
          onLeave()
        }}
      />
    </div>
  ),
  CHECK: ({ field, value, disabled, onChange, onLeave }) => (
    <LabeledCheckbox
      key={field.id}
      label={field.name}
      checked={!!value}
      disabled={disabled}
      onChange={(event) => {
        onChange(event.currentTarget.checked)
        onLeave()
      }}
    />
  ),
  COMBO: ({ field, value, disabled, onChange, onLeave }) => (
    <PickerPopover
      key={field.id}
      disabled={disabled}
      picker={
        <FixedDataPicker
          layout="auto"
          maxItems={5}
          dataSet={field.options.map((option) => ({ id: option, name: option }))}
          value={value ? { id: value, name: value } : null}
          onChange={(option) => {
            // A cleared choice is stored as an empty text, which the picker above gets back as
            // null. Options have no ids of their own here, so the name serves as both.
            onChange(option?.name ?? '')
            onLeave()
          }}
        />
      }
    >
      <PickerTargetButton label={field.name} value={value} disabled={disabled} />
    </PickerPopover>
  ),
}
