import { useDataProvider } from '../../data/useDataProvider.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'

/** Whom the dialog can call: a company, one of its contacts, or a colleague. */
export type Callee = (Outsider | { user: Colleague; partner?: undefined }) & {
  /** A known number. It can be dialled before the others are loaded. */
  number?: string
}

interface Colleague {
  id: number
  displayName?: string | null
  role?: string | null
  departmentName?: string | null
}

export interface Outsider {
  user?: undefined
  partner: { entity: 'customer' | 'supplier'; id: number; name?: string | null }
  contact?: {
    id: number
    displayName?: string | null
    role?: string | null
    department?: { name?: string | null } | null
  }
}

/** The kinds of numbers in the order in which the dialog lists them. */
const kinds = ['directDial', 'mobile', 'directFax', 'central', 'fax', 'privateTelephone', 'privateMobile'] as const
const numbers = Object.fromEntries(kinds.map((kind) => [kind, null])) as Record<(typeof kinds)[number], null>

/** The phone numbers of a company, contact or colleague; empty without one. */
export function useTelephoneNumbers(callee: Callee | undefined) {
  const { data, pending, failed } = useDataProvider({
    entity: 'contactTelephonenumbers',
    operationName: 'GetTelephoneNumbers',
    background: true,
    data: numbers,
    vars: callee && subjectOf(callee),
    skip: !callee,
  })
  const known = kinds.flatMap((kind) => (data[0]?.[kind] ? [{ kind, number: String(data[0][kind]) }] : []))
  return { numbers: pending ? [] : known, pending, failed }
}

const subjectOf = (callee: Callee) =>
  callee.user
    ? { userCode: callee.user.id }
    : {
        sdObjType: ObjectTypeByEntity[callee.partner.entity],
        sdObjMemberCode: callee.partner.id,
        ...(callee.contact && { contactCode: callee.contact.id }),
      }
