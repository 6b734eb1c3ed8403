import { useWatch } from 'react-hook-form'
import type { CellProps, Column } from '../../tables/columns.ts'
import text from '../../ui/look/text.module.css'
import css from './contactColumns.module.css'

const wide = (width: number) => ({ width, minWidth: 100 })

/** The ids must not change, because users' column settings contain them. */
export const contactColumns: Column[] = [
  {
    id: 'title',
    title: 'INPUTS.SALUTATION',
    accessor: 'salutation.name',
    cell: SalutationCell,
    width: 80,
    minWidth: 80,
    maxWidth: 150,
  },
  { id: 'firstName', title: 'INPUTS.NAME', ...wide(110) },
  { id: 'name', title: 'INPUTS.LAST_NAME', cell: NameCell, ...wide(160) },
  { id: 'role', title: 'INPUTS.FUNCTION', ...wide(155) },
  { id: 'department.name', title: 'INPUTS.DEPARTMENT', ...wide(120) },
  { id: 'eMail', title: 'INPUTS.EMAIL', ...wide(190) },
  { id: 'mobileNumber', title: 'FILE_CONTACTS.PHONE_TYPE.CONTACT_PHONE_MOBILE', ...wide(130) },
  {
    id: 'phoneExtension',
    title: 'INPUTS.PHONE_AND_EXTENSION_NUMBERS',
    accessor: 'phoneNumber',
    cell: PhoneCell,
    ...wide(130),
  },
]

function SalutationCell({ value }: CellProps) {
  return <span className={text.second}>{value}</span>
}
/** The name stands out, because users look for it. */
function NameCell({ value }: CellProps) {
  return <span className={css.name}>{value}</span>
}

function PhoneCell({ value }: CellProps) {
  return fullNumber(value, useWatch({ name: 'phoneNumber' }))
}

/** Completes an extension with the company's number. */
export function fullNumber(number?: string | null, companyNumber?: string | null) {
  if (!number || number.length >= 5 || !companyNumber) return number
  // "09122 641-0" ends with the extension of the switchboard, but "09122-641000" does not.
  const [, trunk] = /^(.*-\s*)\d{0,4}[^\d-]*$/.exec(companyNumber) ?? []
  return (trunk?.replace(',', '-') ?? `${companyNumber}-`) + number.replace(/^-/, '')
}
