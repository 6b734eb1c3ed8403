import type { ReactNode } from 'react'
import { formatDateTime } from '../i18n/dates.ts'
import { CheckMark } from './CheckMark.tsx'
import type { CellProps } from './schema.ts'

/** The value of a field that the customer has defined himself. */
export function CustomFieldCell({ value, column }: CellProps) {
  return formatCustomFieldValue(column.cellParams?.fieldType, value)
}

export function formatCustomFieldValue(fieldType: string, value: unknown): ReactNode {
  if (value === null || value === undefined) return null
  if (fieldType === 'CHECK') return value === true ? <CheckMark /> : null
  if (fieldType === 'DATE_TYPE') return formatDateTime(String(value), 'DATE_SIMPLE_2YEAR')
  return String(value)
}
