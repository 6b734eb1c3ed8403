import { useMemo } from 'react'
import { type FoundRecord, useMatchingContacts, useMatchingRecords } from '../../data/entitySearch.ts'
import { sortByFullName } from '../../lib/text.ts'
import { useDebounced } from '../../lib/useDebounced.ts'

/** The kinds of records in the search, in the order of the groups and tabs. */
export const searchableEntities = ['customer', 'supplier', 'project'] as const
export type SearchableEntity = (typeof searchableEntities)[number]

export interface SearchItem {
  id: string
  number: string
  name: string
  website?: string | null
}

export interface SearchHit {
  /** The record. For a contact, their company. */
  item: SearchItem
  name?: string | null
  firstName?: string | null
  /** Set if the result is a contact. */
  contactId?: string
}

/**
 * Searches companies and projects by name or number, and the contacts of companies. `only` limits the search to one
 * kind.
 */
export function useGlobalSearch(text: string, only?: SearchableEntity) {
  const settled = useDebounced(text, 200)
  // Hides the results immediately when the field is cleared.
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
  /** Whether the results match the text and all requests have ended. */
  const isCurrent = text === query && searches.every(({ pending }) => !pending)
  const isAnswered = isCurrent && !!query.trim()
  const hasFailed = searches.some(({ failed }) => failed)
  return {
    hits,
    isCurrent,
    /** Whether all matches are known. */
    isComplete: isAnswered && !hasFailed,
    /** Searches again. Only defined if the search has failed. */
    tryAgain: isAnswered && hasFailed ? () => searches.forEach(({ tryAgain }) => tryAgain()) : undefined,
  }
}

function useHits(entity: SearchableEntity, query: string) {
  const { records, ...own } = useMatchingRecords(entity, query)
  const people = useMatchingContacts(entity === 'supplier' ? 'LIEFERANT' : 'KUNDE', entity === 'project' ? '' : query)
  const hits = useMemo(() => {
    const found = records.flatMap((row): SearchHit[] => (row ? [{ item: itemOf(row), name: row.name }] : []))
    const theirPeople = people.contacts.flatMap((person): SearchHit[] => {
      const company = person?.businessPartner?.data
      return company
        ? [{ item: itemOf(company), name: person.name, firstName: person.firstName, contactId: String(person.id) }]
        : []
    })
    return bestFirst(sortByFullName([...found, ...theirPeople]), query)
  }, [records, people.contacts, query])
  const requests = [own, people]
  return {
    hits,
    pending: requests.some(({ pending }) => pending),
    failed: requests.some(({ failed }) => failed),
    tryAgain: () => requests.forEach(({ failed, refetch }) => failed && void refetch()),
  }
}

/** Names or numbers that begin with the typed text come first, then those that contain it. The others have its words. */
function bestFirst(hits: SearchHit[], typed: string) {
  const text = typed.trim().toLowerCase()
  const rank = ({ item, name, firstName }: SearchHit) => {
    const places = [`${name} ${firstName}`, `${firstName} ${name}`, item.number].map((one) =>
      one.toLowerCase().indexOf(text),
    )
    return places.includes(0) ? 0 : places.some((place) => place > 0) ? 1 : 2
  }
  return hits.toSorted((a, b) => rank(a) - rank(b))
}

export const itemOf = ({ id, number, name, website }: Partial<FoundRecord>): SearchItem => ({
  id: String(id),
  number: String(number ?? ''),
  name: name ?? '',
  website,
})
