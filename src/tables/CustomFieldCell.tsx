import type { ReactNode } from 'react'
import { readCustomValue } from '../data/customFields.tsx'
import { formatDateTime } from '../i18n/dates.ts'
import { useT } from '../i18n/texts.ts'
import { CheckMark } from './CheckMark.tsx'
import type { CellProps } from './columns.ts'

export function CustomFieldCell({ value, row, column }: CellProps) {
  const t = useT()
  const { fieldType } = column.cellParams ?? {}
  if (!row.original.isGrouped) return formatCustomFieldValue(fieldType, value)
  const common = readCustomValue(value, fieldType)
  if (fieldType === 'CHECK') return t(common === true ? 'COMMON.YES' : 'COMMON.NO')
  return formatCustomFieldValue(fieldType, common)
}

function formatCustomFieldValue(fieldType: string, value: unknown): ReactNode {
  if (value === null || value === undefined) return null
  if (fieldType === 'CHECK') return value === true ? <CheckMark /> : null
  if (fieldType === 'DATE_TYPE') return formatDateTime(String(value), 'DATE_SIMPLE_2YEAR')
  return String(value)
}
