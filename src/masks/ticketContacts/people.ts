import type { AnyRecord } from '../../data/request.ts'
import { sortedByName } from '../../i18n/sorting.ts'

/** The colleagues around a ticket, everybody once: who made it, and who works on it. */
export function insiders({ creator, editor1, editor2 }: AnyRecord): AnyRecord[] {
  const people = [creator, editor1, editor2].filter((person) => person?.id)
  return people.filter((person, index) => people.findIndex(({ id }) => id === person.id) === index)
}

/** The people of the company: whom the ticket names first, then all who still work there, by name. */
export function outsiders(contacts: readonly (AnyRecord | null)[], named: AnyRecord | null | undefined): AnyRecord[] {
  const others = sortedByName(
    contacts.flatMap((contact) => (contact && !contact.layedOff && contact.id !== named?.id ? [contact] : [])),
    ({ displayName }) => displayName,
  )
  return named ? [named, ...others] : others
}
