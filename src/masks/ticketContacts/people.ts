import type { AnyRecord } from '../../data/request.ts'
import { sortedByName } from '../../i18n/sorting.ts'

/** The users involved in a ticket, each listed once: its creator and its editors. */
export function insiders({ creator, editor1, editor2 }: AnyRecord): AnyRecord[] {
  const people = [creator, editor1, editor2].filter((person) => person?.id)
  return people.filter((person, index) => people.findIndex(({ id }) => id === person.id) === index)
}

/** The contacts of the company: the ticket's contact first, then all current employees by name. */
export function outsiders(contacts: readonly (AnyRecord | null)[], named: AnyRecord | null | undefined): AnyRecord[] {
  const others = sortedByName(
    contacts.flatMap((contact) => (contact && !contact.layedOff && contact.id !== named?.id ? [contact] : [])),
    ({ displayName }) => displayName,
  )
  return named ? [named, ...others] : others
}
