import { useWatch } from 'react-hook-form'
import type { useT } from '../../i18n/texts.ts'
import type { CellProps, ColumnConfig } from '../../tables/schema.ts'
import text from '../../ui/text.module.css'
import css from './contactColumns.module.css'

const wide = (width: number) => ({ width, minWidth: 100 })

/** The ids are stored in people's column layouts. */
export const contactColumns = (t: ReturnType<typeof useT>): ColumnConfig[] => [
  {
    id: 'title',
    title: t('INPUTS.SALUTATION'),
    accessor: 'salutation.name',
    Cell: SalutationCell,
    width: 80,
    minWidth: 80,
    maxWidth: 150,
  },
  { id: 'firstName', title: t('INPUTS.NAME'), accessor: 'firstName', ...wide(110) },
  { id: 'name', title: t('INPUTS.LAST_NAME'), accessor: 'name', Cell: NameCell, ...wide(160) },
  { id: 'role', title: t('INPUTS.FUNCTION'), accessor: 'role', ...wide(165) },
  { id: 'department.name', title: t('INPUTS.DEPARTMENT'), accessor: 'department.name', ...wide(120) },
  { id: 'eMail', title: t('INPUTS.EMAIL'), accessor: 'eMail', ...wide(220) },
  {
    id: 'mobileNumber',
    title: t('FILE_CONTACTS.PHONE_TYPE.CONTACT_PHONE_MOBILE'),
    accessor: 'mobileNumber',
    ...wide(130),
  },
  {
    id: 'phoneExtension',
    title: t('INPUTS.PHONE_AND_EXTENSION_NUMBERS'),
    accessor: 'phoneNumber',
    Cell: PhoneCell,
    ...wide(130),
  },
]

const SalutationCell = ({ value }: CellProps) => <span className={text.second}>{value}</span>
/** People are found by it: it carries the strongest ink. */
const NameCell = ({ value }: CellProps) => <span className={css.name}>{value}</span>

function PhoneCell({ value }: CellProps) {
  return fullNumber(value, useWatch({ name: 'phoneNumber' }))
}

/** A contact may have only an extension; the company's number stands before it. */
export function fullNumber(number?: string | null, companyNumber?: string | null) {
  if (!number || number.length >= 5 || !companyNumber) return number
  // "09122 641-0" ends in the extension of the switchboard.
  const prefix = companyNumber.includes('-') ? companyNumber.slice(0, -1).replace(',', '-') : `${companyNumber}-`
  return prefix + number
}
