// The next birthdays.
import { own } from '../context.ts'
import type { Row } from '../store.ts'

const entities: Record<string, string[]> = {
  user: ['BENUTZER', 'MITARBEITER'],
  contact: ['KUNDE_AP', 'LIEFERANT_AP'],
  customer: ['KUNDE'],
  supplier: ['LIEFERANT'],
}

const contactKind = ({ sdObjType }: Row) => `${sdObjType}_AP`

export default {
  getUpcommingBirthdays: own(({ startDate, lookaheadDays = 7, contactTypes }, { store }) => {
    const days = Array.from({ length: lookaheadDays + 1 }, (_, distance) =>
      new Date(Date.parse(String(startDate).slice(0, 10)) + distance * 864e5).toISOString().slice(5, 10),
    )
    const isWanted = (kind: string) => !contactTypes?.length || contactTypes.includes(kind)
    return Object.entries(entities).flatMap(([entity, kinds]) =>
      store
        .all(entity)
        .filter((row) => (entity === 'contact' ? isWanted(contactKind(row)) : kinds.some(isWanted)))
        .filter(({ geburtsdatum }) => days.includes(String(geburtsdatum).slice(5, 10))),
    )
  }),
}
