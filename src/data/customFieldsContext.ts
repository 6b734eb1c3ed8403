import { createContext, use } from 'react'
import type { IndividualFieldType } from './enums.ts'

/** A field that a customer has defined himself, for the records of one table. */
export interface CustomFieldInfo {
  /** The `key` of the record's entry in `customFieldList`. */
  id: number | string
  fieldType: IndividualFieldType
  name: string
  /** The choices, in order. */
  options: string[]
  fieldNumber: number
}

/** The field's name in filters, sorts and columns, for client and server alike. */
export const customFieldKey = ({ fieldNumber }: Pick<CustomFieldInfo, 'fieldNumber'>) => `Feld${fieldNumber}`

export const isCustomField = (name: string) => name.startsWith('Feld')

interface CustomFields {
  customFields: CustomFieldInfo[]
  /** While there are none yet: they are on their way, or could not be loaded and can be asked for again. */
  missing?: { failed: boolean; refetch: () => Promise<void> }
}

const none: CustomFields = { customFields: [] }
export const CustomFieldsContext = createContext(none)

/** The custom fields of the records that this screen is about; none outside a `CustomFieldsProvider`. */
export const useCustomFieldsContext = () => use(CustomFieldsContext)
