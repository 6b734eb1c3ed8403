// The search for attendees of an appointment, public holidays, and the time tracking overview.
import { own } from '../context.ts'
import { finder } from '../find.ts'
import type { Row } from '../store.ts'

const kinds: Record<string, { entity: string; isKind?: (row: Row) => boolean }> = {
  BENUTZER: { entity: 'user', isKind: ({ benutzerArt }) => benutzerArt === 'BENUTZER' },
  MITARBEITER: { entity: 'user', isKind: ({ benutzerArt }) => benutzerArt === 'MITARBEITER' },
  RESSOURCE: { entity: 'user', isKind: ({ benutzerArt }) => benutzerArt === 'RESSOURCE' },
  KUNDE: { entity: 'customer' },
  LIEFERANT: { entity: 'supplier' },
  KUNDENANSPRECHPARTNER: { entity: 'contact', isKind: ({ sdObjType }) => sdObjType === 'KUNDE' },
  LIEFERANTENANSPRECHPARTNER: { entity: 'contact', isKind: ({ sdObjType }) => sdObjType === 'LIEFERANT' },
}

const dayOf = (moment: unknown) => String(moment).slice(0, 10)

export default {
  searchContacts: own(({ searchValue, contactTypes, maxRows }, { store }) => {
    const isFound = finder(searchValue)
    return ((contactTypes ?? Object.keys(kinds)) as string[])
      .flatMap((kontaktArt) => {
        const { entity, isKind } = kinds[kontaktArt] ?? { entity: 'user', isKind: () => false }
        return store
          .all(entity)
          .filter((row) => (isKind?.(row) ?? true) && isFound(row.anzeigename ?? row.name))
          .map((data) => ({ id: `${kontaktArt}-${data.code}`, kontaktArt, data }))
      })
      .slice(0, maxRows ?? 100)
  }),

  getPublicHolidays: own(({ from, to }, { store }) =>
    store.all('holiday').filter(({ datum }) => dayOf(datum) >= dayOf(from) && dayOf(datum) <= dayOf(to)),
  ),
  // Returns every day of the period, even those without entries.
  getTimeTrackingOverview: own(({ from, to, userCode }, { store }) => {
    const days: Row[] = []
    for (let day = dayOf(from); day <= dayOf(to); day = dayOf(new Date(Date.parse(day) + 864e5).toISOString())) {
      const onThisDay = (entity: string) =>
        store.pointing(entity, 'benutzerCode', userCode).filter(({ datum }) => dayOf(datum) === day)
      const timeTrackingItems = onThisDay('timeTracking')
      const publicHolidayItems = store.all('holiday').filter(({ datum }) => dayOf(datum) === day)
      const isFree = publicHolidayItems.length > 0 || [0, 6].includes(new Date(day).getUTCDay())
      days.push({
        date: `${day}T00:00:00Z`,
        targetTime: isFree ? 0 : 480,
        trackedTime: 60 * timeTrackingItems.reduce((sum, { anzahl }) => sum + Number(anzahl ?? 0), 0),
        timeTrackingItems,
        holidayItems: onThisDay('vacation'),
        absenceItems: onThisDay('sickness'),
        publicHolidayItems,
        user: store.get('user', userCode),
      })
    }
    return days
  }),
}
