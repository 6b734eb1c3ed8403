import { createContext, use } from 'react'
import type { IndividualFieldType } from './enums.ts'

/** A field that a company has defined for the records of one table. */
export interface CustomFieldInfo {
  /** The `key` of the record's entry in `customFieldList`. */
  id: number | string
  fieldType: IndividualFieldType
  name: string
  /** The options to choose from, in their order. */
  options: string[]
  fieldNumber: number
}

/** The name of the field in filters, sorts and columns. Client and server use the same. */
export const customFieldKey = ({ fieldNumber }: Pick<CustomFieldInfo, 'fieldNumber'>) => `Feld${fieldNumber}`

export const isCustomField = (name: string) => name.startsWith('Feld')

interface CustomFields {
  customFields: CustomFieldInfo[]
  /** Set while the fields are missing: they are loading, or have failed and can be requested again. */
  missing?: { failed: boolean; refetch: () => Promise<void> }
}

const none: CustomFields = { customFields: [] }
export const CustomFieldsContext = createContext(none)

/** The custom fields of the records on this screen; empty outside a `CustomFieldsProvider`. */
export const useCustomFieldsContext = () => use(CustomFieldsContext)
