import { useMemo } from 'react'
import { useMatchingContacts, useMatchingRecords } from '../../data/entitySearch.ts'
import { sortByFullName } from '../../lib/text.ts'
import { useDebounced } from '../../lib/useDebounced.ts'

/** What the search finds; its groups and tabs stand in this order. */
export const searchableEntities = ['customer', 'supplier'] as const
export type SearchableEntity = (typeof searchableEntities)[number]

export interface SearchItem {
  id: string
  number: string
  name: string
  website?: string | null
}

export interface SearchHit {
  /** The company: also for one of its people. */
  item: SearchItem
  name?: string | null
  firstName?: string | null
  /** Set when a person was found. */
  contactId?: string
}

/** Companies and their people whose names or numbers match a text, by the kind of company. */
export function useGlobalSearch(text: string) {
  const settled = useDebounced(text, 200)
  // An emptied field shows nothing at once.
  const query = text && settled
  const customers = usePartnerSearch('customer', query)
  const suppliers = usePartnerSearch('supplier', query)
  const customersPeople = useContactSearch('KUNDE', query)
  const suppliersPeople = useContactSearch('LIEFERANT', query)
  const searches = [customers, suppliers, customersPeople, suppliersPeople]
  const hits: Record<SearchableEntity, SearchHit[]> = {
    customer: sortByFullName([...customers.hits, ...customersPeople.hits]),
    supplier: sortByFullName([...suppliers.hits, ...suppliersPeople.hits]),
  }
  /** Whether the hits belong to the text, and none is still to come. */
  const isCurrent = text === query && searches.every(({ pending }) => !pending)
  return { hits, isCurrent }
}

function usePartnerSearch(entity: SearchableEntity, query: string) {
  const { records, pending } = useMatchingRecords(entity, query)
  const hits = useMemo(
    () => records.flatMap((row): SearchHit[] => (row ? [{ item: itemOf(row), name: row.name }] : [])),
    [records],
  )
  return { hits, pending }
}

function useContactSearch(type: 'KUNDE' | 'LIEFERANT', query: string) {
  const { contacts, pending } = useMatchingContacts(type, query)
  const hits = useMemo(
    () =>
      contacts.flatMap((person): SearchHit[] => {
        const partner = person?.businessPartner?.data
        return partner
          ? [{ item: itemOf(partner), name: person.name, firstName: person.firstName, contactId: String(person.id) }]
          : []
      }),
    [contacts],
  )
  return { hits, pending }
}

interface Company {
  id?: unknown
  number?: unknown
  name?: string | null
  website?: string | null
}

const itemOf = ({ id, number, name, website }: Company): SearchItem => ({
  id: String(id),
  number: String(number ?? ''),
  name: name ?? '',
  website,
})
