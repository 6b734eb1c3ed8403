import { createContext, use } from 'react'

/** A field that a customer has defined himself, for the records of one table. */
export interface CustomFieldInfo {
  /** The `key` of the record's entry in `customFieldList`. */
  id: number | string
  fieldType: string
  name: string
  /** The choices, in order. */
  options: string[]
  fieldNumber: number
}

/** The field's name in filters, sorts and columns, for client and server alike. */
export const customFieldKey = ({ fieldNumber }: Pick<CustomFieldInfo, 'fieldNumber'>) => `Feld${fieldNumber}`

const none: { customFields: CustomFieldInfo[] } = { customFields: [] }
export const CustomFieldsContext = createContext(none)

/** The custom fields of the records that this screen is about; none outside a `CustomFieldsProvider`. */
export const useCustomFieldsContext = () => use(CustomFieldsContext)
