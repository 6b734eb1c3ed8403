import { createContext, type Ref, use, useImperativeHandle } from 'react'
import type { EntryField } from './openEntry.ts'

/** A confirmed search that has not led to a choice yet. */
export interface OpenSearch {
  text: string
  /** Why nothing could be chosen. Undefined until the answer arrives. */
  mistake?: string
  /** The field has several values and goes on showing them. */
  isAdded?: boolean
}

interface FieldSearch {
  search?: OpenSearch
  /** Removes the search. Its answer is ignored. */
  end: () => void
  /** Receives the field that shows the search. Buttons show none. */
  field?: Ref<EntryField>
}

/** Set by a picker for its field. */
export const FieldSearchContext = createContext<FieldSearch>({ end: () => {} })

/** Returns the search that a field shows in place of its value, and a function that removes it. */
export function useFieldSearch({ name, label }: EntryField) {
  const { search, end, field } = use(FieldSearchContext)
  useImperativeHandle(field, () => ({ name, label }), [name, label])
  return [search, end] as const
}
