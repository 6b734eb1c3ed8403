import { useMemo } from 'react'
import { type FoundRecord, useMatchingContacts, useMatchingRecords } from '../../data/entitySearch.ts'
import { sortByFullName } from '../../lib/text.ts'
import { useDebounced } from '../../lib/useDebounced.ts'

/** What the search finds; its groups and tabs stand in this order. */
export const searchableEntities = ['customer', 'supplier', 'project'] as const
export type SearchableEntity = (typeof searchableEntities)[number]

export interface SearchItem {
  id: string
  number: string
  name: string
  website?: string | null
}

export interface SearchHit {
  /** The record itself; for one of a company's people the company. */
  item: SearchItem
  name?: string | null
  firstName?: string | null
  /** Set when a person was found. */
  contactId?: string
}

/** Records whose names or numbers match a text, of every kind or of one, and the people of the companies. */
export function useGlobalSearch(text: string, only?: SearchableEntity) {
  const settled = useDebounced(text, 200)
  // An emptied field shows nothing at once.
  const query = text && settled
  const queryFor = (entity: SearchableEntity) => (!only || only === entity ? query : '')
  const customer = useHits('customer', queryFor('customer'))
  const supplier = useHits('supplier', queryFor('supplier'))
  const project = useHits('project', queryFor('project'))
  const hits: Record<SearchableEntity, SearchHit[]> = {
    customer: customer.hits,
    supplier: supplier.hits,
    project: project.hits,
  }
  const searches = [customer, supplier, project]
  /** Whether the hits belong to the text, and none is still to come. */
  const isCurrent = text === query && searches.every(({ pending }) => !pending)
  /** Whether one can be sure that nothing else matches. */
  const isComplete = isCurrent && !!query.trim() && !searches.some(({ failed }) => failed)
  return { hits, isCurrent, isComplete }
}

function useHits(entity: SearchableEntity, query: string) {
  const { records, pending, failed } = useMatchingRecords(entity, query)
  const people = useMatchingContacts(entity === 'supplier' ? 'LIEFERANT' : 'KUNDE', entity === 'project' ? '' : query)
  const hits = useMemo(() => {
    const found = records.flatMap((row): SearchHit[] => (row ? [{ item: itemOf(row), name: row.name }] : []))
    const theirPeople = people.contacts.flatMap((person): SearchHit[] => {
      const company = person?.businessPartner?.data
      return company
        ? [{ item: itemOf(company), name: person.name, firstName: person.firstName, contactId: String(person.id) }]
        : []
    })
    return sortByFullName([...found, ...theirPeople])
  }, [records, people.contacts])
  return { hits, pending: pending || people.pending, failed: failed || people.failed }
}

export const itemOf = ({ id, number, name, website }: Partial<FoundRecord>): SearchItem => ({
  id: String(id),
  number: String(number ?? ''),
  name: name ?? '',
  website,
})
