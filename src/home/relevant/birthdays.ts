import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { useEntityChangedRefetch } from '../../data/events.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf } from '../../i18n/dates.ts'
import { useToday } from '../../lib/useToday.ts'
import type { Callee } from '../../ui/call/useTelephoneNumbers.ts'

interface Birthday {
  id: string
  name: string
  phone: string | null
  eMail: string | null
  callee: Callee
}

/** Grouped by date (2026-12-24), the next one first. */
export type Birthdays = readonly { day: string; people: readonly Birthday[] }[]

const contactTypes = ['KUNDE', 'KUNDE_AP', 'LIEFERANT', 'LIEFERANT_AP', 'MITARBEITER', 'BENUTZER', 'BLANK_ADDRESS']
const whoever = ['user', 'customer', 'supplier', 'contact'] as const
const company = { id: null, birthdayDate: null, phoneNumber: null, eMail: null, name: null } as const

/** The birthdays of colleagues, customers, suppliers and their contacts in the next seven days. */
export function useUpcomingBirthdays() {
  const today = useToday()
  const { data, pending, failed, refetch } = useDataProvider({
    first: true,
    batch: 'relevant',
    entity: 'contactUnion',
    operationName: 'GetUpcommingBirthdays',
    data: {
      user: {
        id: null,
        geburtsdatum: null,
        phoneNumber: null,
        eMail: null,
        displayName: null,
        role: null,
        departmentName: null,
      },
      contact: {
        id: null,
        birthdayDate: null,
        phoneNumber: null,
        eMail: null,
        displayName: null,
        role: null,
        department: { name: null },
        businessPartner: {
          id: null,
          businessPartnerType: null,
          data: { customer: { id: null, name: null }, supplier: { id: null, name: null } },
        },
      },
      customer: company,
      supplier: company,
    },
    vars: { startDate: today, lookaheadDays: 7, contactTypes },
  })
  useEntityChangedRefetch({ entity: whoever, refetch })
  const birthdays = useMemo(() => byDay(data as readonly Born[], today), [data, today])
  // The known birthdays stay visible during a reload.
  return { birthdays, pending: pending && !birthdays.length, failed, refetch }
}

interface Born {
  __typename?: string
  id: number
  birthdayDate?: string | null
  geburtsdatum?: string | null
  name?: string | null
  displayName?: string | null
  phoneNumber?: string | null
  eMail?: string | null
  businessPartner?: { id: number; data: { __typename?: string; name?: string | null } | null } | null
}

/** Exported for the test. */
export function byDay(people: readonly Born[], today: string): Birthdays {
  const days = new Map<string, Birthday[]>()
  for (const person of people) {
    const born = dayOf(person.birthdayDate ?? person.geburtsdatum)
    if (!born) continue
    const day = nextBirthday(born, today)
    days.set(day, [...(days.get(day) ?? []), readPerson(person)])
  }
  return [...days].sort(([one], [other]) => one.localeCompare(other)).map(([day, people]) => ({ day, people }))
}

/** The date of the next birthday, which can be in the next year. People born on 29 February have one in every year. */
function nextBirthday(born: string, today: string) {
  const now = DateTime.fromISO(today)
  const { month, day } = DateTime.fromISO(born)
  const inYear = (year: number) => {
    const first = DateTime.local(year, month)
    return first.set({ day: Math.min(day, first.daysInMonth!) })
  }
  const thisYear = inYear(now.year)
  return (thisYear < now ? inYear(now.year + 1) : thisYear).toISODate()!
}

const entityOf = (typeName: string | undefined) => (typeName === 'Lieferant' ? 'supplier' : 'customer')

function readPerson(person: Born): Birthday {
  const { __typename: kind, id, displayName, phoneNumber, eMail, businessPartner } = person
  const { data: company } = businessPartner ?? {}
  const name = displayName ?? person.name ?? ''
  const callee: Callee =
    kind === 'Benutzer'
      ? { user: person }
      : kind === 'Ansprechpartner'
        ? {
            partner: { entity: entityOf(company?.__typename), id: businessPartner?.id ?? 0, name: company?.name },
            contact: person,
          }
        : { partner: { entity: entityOf(kind), id, name } }
  return {
    id: `${kind} ${id} ${company?.__typename ?? ''}`,
    name: [name, company?.name].filter(Boolean).join(' | '),
    phone: phoneNumber ?? null,
    eMail: eMail ?? null,
    callee,
  }
}
