import { customFieldValue } from '../../data/customFields.tsx'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import { invariant } from '../../lib/invariant.ts'
import type { FormValues } from '../record/values.ts'

/** The selection that a form loads to show custom fields. */
export const CUSTOM_FIELD_LIST_SELECTION = { key: null, value: null } as const

export const customFieldFormKey = (id: CustomFieldInfo['id']) => `f${id}`
const customFieldIdFromFormKey = (key: string) => Number(key.slice(1))

const defaultValues: Partial<Record<string, unknown>> = {
  TEXT: '',
  NUMERIC: 0,
  DATE_TYPE: null,
  CHECK: false,
  RADIO: null,
  COMBO: '',
}

export function defaultCustomFieldValue(type: CustomFieldInfo['fieldType']) {
  invariant(type in defaultValues, `Unsupported custom field type "${type}"`)
  return defaultValues[type]
}

const hasValue = ({ fieldType }: CustomFieldInfo) => fieldType !== 'CAPTION' && fieldType !== 'ZEILENUMBRUCH'

/** Converts the custom fields of a record into form values under `_customFields`. */
export function toFormCustomFields(record: FormValues, fields: CustomFieldInfo[] = []) {
  const { customFieldList: _, ...values } = record
  const _customFields = Object.fromEntries(
    fields
      .filter(hasValue)
      .map((field) => [
        customFieldFormKey(field.id),
        customFieldValue(record, field) ?? defaultCustomFieldValue(field.fieldType),
      ]),
  )
  return { ...values, _customFields }
}

/** Converts form values for the server. Without `_customFields` the server keeps its values. */
export function toServerCustomFields({ _customFields, ...values }: FormValues): FormValues {
  if (!_customFields) return values
  const customFieldList = Object.entries(_customFields)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([key, value]) => ({ key: customFieldIdFromFormKey(key), value: JSON.stringify(value) }))
  return { ...values, customFieldList }
}

interface CustomFieldSubgroup {
  id: CustomFieldInfo['id']
  fields: CustomFieldInfo[]
}

interface CustomFieldGroup {
  id: CustomFieldInfo['id']
  name: string
  isDefault: boolean
  subgroups: CustomFieldSubgroup[]
}

/** Groups custom fields: a caption starts a group, a line break a new row. */
export function groupCustomFields(fields: CustomFieldInfo[]): { groups: CustomFieldGroup[] } {
  const groups: CustomFieldGroup[] = []
  const open = (id: CustomFieldGroup['id'], name = '') =>
    groups.push({ id, name, isDefault: id === 'default', subgroups: [{ id: 'default', fields: [] }] })
  for (const field of fields) {
    if (field.fieldType === 'CAPTION') {
      open(field.id, field.name)
      continue
    }
    if (!groups.length) open('default')
    const { subgroups } = groups.at(-1)!
    if (field.fieldType === 'ZEILENUMBRUCH') subgroups.push({ id: field.id, fields: [] })
    else subgroups.at(-1)!.fields.push(field)
  }
  return { groups }
}
