import { useMemo, useState } from 'react'
import { sortByFullName } from '../lib/text.ts'
import { useDebounced } from '../lib/useDebounced.ts'
import type { DataFilterItem } from './request.ts'
import { useDataProvider } from './useDataProvider.ts'

type SearchedEntity = 'customer' | 'supplier' | 'project'

export interface FoundRecord {
  id: number
  number?: string | number | null
  name?: string | null
  website?: string | null
}

/** Typing shorter ones would find half of all people. */
const MIN_CONTACT_LENGTH = 3
const contactNames = ['name', 'nameExtension', 'firstName'] as const

/** Records whose name holds a text, or whose number it is. */
export function useMatchingRecords(entity: SearchedEntity, text: string, skip = false, prefilter?: DataFilterItem) {
  const isProject = entity === 'project'
  // A project's number may hold letters and is found by its beginning.
  const number = isProject ? `${text}%` : Number.parseInt(text, 10)
  const { data, pending } = useDataProvider(
    {
      untyped: true,
      entity,
      data: { id: null, number: null, name: null, ...(!isProject && { website: null }) },
      filter: [
        ...(prefilter ? [prefilter] : []),
        { $or: [{ name: { $eq: `%${text}%` } }, ...(Number.isNaN(number) ? [] : [{ number: { $eq: number } }])] },
      ],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    skip || !text,
  )
  return { records: data as readonly (FoundRecord | null | undefined)[], pending }
}

/** The people of customers or of suppliers whose names begin with the words of a text. */
export function useMatchingContacts(type: 'KUNDE' | 'LIEFERANT', text: string, skip = false) {
  const company = { id: null, number: null, name: null, website: null } as const
  const { data, pending } = useDataProvider(
    {
      entity: 'contact',
      data: {
        id: null,
        name: null,
        nameExtension: null,
        firstName: null,
        businessPartner: { id: null, data: { customer: company, supplier: company } },
      },
      filter: [
        { businessPartnerType: { $eq: type } },
        ...text
          .split(' ')
          .filter(Boolean)
          .map((word) => ({ $or: contactNames.map((field) => ({ [field]: { $eq: `${word}%` } })) })),
      ],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    skip || text.length < MIN_CONTACT_LENGTH,
  )
  return { contacts: data, pending }
}

const isThere = <T>(row: T | null | undefined): row is T => !!row

/** What a search page needs: the text as it is typed, and the records and people that match it. */
export function useEntitySearch(entity: SearchedEntity, skip = false, prefilter?: DataFilterItem) {
  const [inputValue, onChange] = useState('')
  const debouncedValue = useDebounced(inputValue, 200)
  const { records, pending } = useMatchingRecords(entity, debouncedValue, skip, prefilter)
  const type = entity === 'supplier' ? 'LIEFERANT' : 'KUNDE'
  const people = useMatchingContacts(type, debouncedValue, entity === 'project')
  const results = useMemo(
    () => ({
      direct: debouncedValue ? sortByFullName(records.filter(isThere)) : [],
      related: debouncedValue ? sortByFullName(people.contacts.filter(isThere)) : [],
    }),
    [debouncedValue, records, people.contacts],
  )
  return { isLoading: pending || people.pending, results, inputValue, debouncedValue, onChange }
}

const openProjectFilter: DataFilterItem = {
  $or: [
    { projectStatusId: { $eq: 0 } },
    { projectStatusId: { $eq: null } },
    { 'projectStatus.closedStatus': { $eq: 0 } },
  ],
}

/** The search for projects that are not closed. */
export const useOpenProjectSearch = (skip = false) => useEntitySearch('project', skip, openProjectFilter)
