import type { DataFilterItem } from './request.ts'
import { useDataProvider } from './useDataProvider.ts'

type SearchedEntity = 'customer' | 'supplier' | 'project'

export interface FoundRecord {
  id: number
  number?: string | number | null
  name?: string | null
  website?: string | null
}

/** Shorter texts would match too many contacts. */
const MIN_CONTACT_LENGTH = 3
const contactNames = ['name', 'nameExtension', 'firstName'] as const

/** A project without a status is open, too. */
export const isOpenProject: DataFilterItem = {
  $or: [
    { projectStatusId: { $eq: 0 } },
    { projectStatusId: { $eq: null } },
    { 'projectStatus.closedStatus': { $eq: 0 } },
  ],
}

/**
 * Finds records by their number or by words of their name: "müller kassel" finds "Müller Druckerei, Kassel". Excludes
 * closed projects.
 */
export function useMatchingRecords(entity: SearchedEntity, typed: string) {
  const text = typed.trim()
  const words = text.split(/[\s,]+/).filter(Boolean)
  const isProject = entity === 'project'
  // Project numbers can contain letters and match by their start.
  const number = isProject ? `${text}%` : Number.parseInt(text, 10)
  const { data, ...answer } = useDataProvider({
    untyped: true,
    entity,
    data: { id: null, number: null, name: null, ...(!isProject && { website: null }) },
    filter: [
      ...(isProject ? [isOpenProject] : []),
      {
        $or: [
          { $and: words.map((word) => ({ name: { $eq: `%${word}%` } })) },
          ...(Number.isNaN(number) ? [] : [{ number: { $eq: number } }]),
        ],
      },
    ],
    sort: [{ field: 'name', direction: 'ASCENDING' }],
    skip: !words.length,
  })
  return { ...answer, records: data as readonly (FoundRecord | null | undefined)[] }
}

/** Finds the contacts of customers or suppliers whose names start with the typed words. */
export function useMatchingContacts(type: 'KUNDE' | 'LIEFERANT', typed: string) {
  const text = typed.trim()
  const company = { id: null, number: null, name: null, website: null } as const
  const { data, ...answer } = useDataProvider({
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
    skip: text.length < MIN_CONTACT_LENGTH,
  })
  return { ...answer, contacts: data }
}
