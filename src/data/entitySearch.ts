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

/** Without a status it is open as well. */
export const isOpenProject: DataFilterItem = {
  $or: [
    { projectStatusId: { $eq: 0 } },
    { projectStatusId: { $eq: null } },
    { 'projectStatus.closedStatus': { $eq: 0 } },
  ],
}

/** Records whose name holds a text, or whose number it is; of the projects those that are not closed. */
export function useMatchingRecords(entity: SearchedEntity, typed: string) {
  const text = typed.trim()
  const isProject = entity === 'project'
  // A project's number may hold letters and is found by its beginning.
  const number = isProject ? `${text}%` : Number.parseInt(text, 10)
  const { data, pending, failed } = useDataProvider(
    {
      untyped: true,
      entity,
      data: { id: null, number: null, name: null, ...(!isProject && { website: null }) },
      filter: [
        ...(isProject ? [isOpenProject] : []),
        { $or: [{ name: { $eq: `%${text}%` } }, ...(Number.isNaN(number) ? [] : [{ number: { $eq: number } }])] },
      ],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    !text,
  )
  return { records: data as readonly (FoundRecord | null | undefined)[], pending, failed }
}

/** The people of customers or of suppliers whose names begin with the words of a text. */
export function useMatchingContacts(type: 'KUNDE' | 'LIEFERANT', typed: string) {
  const text = typed.trim()
  const company = { id: null, number: null, name: null, website: null } as const
  const { data, pending, failed } = useDataProvider(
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
    text.length < MIN_CONTACT_LENGTH,
  )
  return { contacts: data, pending, failed }
}
