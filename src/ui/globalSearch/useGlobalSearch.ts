import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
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
  const people = useContactSearch(query)
  return useMemo(
    () => ({
      customer: sortByFullName([...customers, ...people.customer]),
      supplier: sortByFullName([...suppliers, ...people.supplier]),
    }),
    [customers, suppliers, people],
  )
}

function usePartnerSearch(entity: SearchableEntity, query: string) {
  const number = Number.parseInt(query, 10)
  const { data } = useDataProvider(
    {
      entity,
      operationName: 'GlobalSearch',
      data: { id: null, number: null, name: null, website: null },
      filter: [{ $or: [{ name: { $eq: `%${query}%` } }, ...(number ? [{ number: { $eq: number } }] : [])] }],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    !query,
  )
  return useMemo(() => data.flatMap((row) => (row ? [{ item: itemOf(row), name: row.name }] : [])), [data])
}

const nameFields = ['name', 'nameExtension', 'firstName'] as const

/** Short texts would find half of all people. */
const MIN_LENGTH = 3

function useContactSearch(query: string) {
  const customer = useContactsOf('KUNDE', query)
  const supplier = useContactsOf('LIEFERANT', query)
  return useMemo(() => ({ customer, supplier }), [customer, supplier])
}

function useContactsOf(type: 'KUNDE' | 'LIEFERANT', query: string) {
  const words = query.split(' ').filter(Boolean)
  const company = { id: null, number: null, name: null, website: null } as const
  const { data } = useDataProvider(
    {
      entity: 'contact',
      operationName: 'GlobalSearch',
      data: {
        id: null,
        name: null,
        nameExtension: null,
        firstName: null,
        businessPartner: { id: null, data: { customer: company, supplier: company } },
      },
      filter: [
        { businessPartnerType: { $eq: type } },
        ...words.map((word) => ({ $or: nameFields.map((field) => ({ [field]: { $eq: `${word}%` } })) })),
      ],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    query.length < MIN_LENGTH,
  )
  return useMemo(
    () =>
      data.flatMap((person) => {
        const partner = person?.businessPartner?.data
        return partner
          ? [{ item: itemOf(partner), name: person.name, firstName: person.firstName, contactId: String(person.id) }]
          : []
      }),
    [data],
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
