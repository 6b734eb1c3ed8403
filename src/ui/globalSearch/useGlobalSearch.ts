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
export function useGlobalSearch(text: string): Record<SearchableEntity, SearchHit[]> {
  const settled = useDebounced(text, 200)
  // An emptied field shows nothing at once.
  const query = text && settled
  const customers = usePartnerSearch('customer', query)
  const suppliers = usePartnerSearch('supplier', query)
  const customersPeople = useContactSearch('KUNDE', query)
  const suppliersPeople = useContactSearch('LIEFERANT', query)
  return useMemo(
    () => ({
      customer: sortByFullName([...customers, ...customersPeople]),
      supplier: sortByFullName([...suppliers, ...suppliersPeople]),
    }),
    [customers, suppliers, customersPeople, suppliersPeople],
  )
}

function usePartnerSearch(entity: SearchableEntity, query: string) {
  const { records } = useMatchingRecords(entity, query)
  return useMemo(() => records.flatMap((row) => (row ? [{ item: itemOf(row), name: row.name }] : [])), [records])
}

function useContactSearch(type: 'KUNDE' | 'LIEFERANT', query: string) {
  const { contacts } = useMatchingContacts(type, query)
  return useMemo(
    () =>
      contacts.flatMap((person) => {
        const partner = person?.businessPartner?.data
        return partner
          ? [{ item: itemOf(partner), name: person.name, firstName: person.firstName, contactId: String(person.id) }]
          : []
      }),
    [contacts],
  )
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
