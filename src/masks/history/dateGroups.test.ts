import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { setLanguage } from '../../i18n/texts.ts'
import { groupEventsByDate } from './dateGroups.ts'

test('events are below the most specific heading, in their original order', async () => {
  await setLanguage('de')
  const days = [
    '2024-03-05T08:00',
    '2024-03-04T09:15',
    '2024-03-04T07:00',
    '2024-03-03T12:00',
    '2024-02-28T12:00',
    '2024-02-10T12:00',
    '2024-01-10T12:00',
    '2023-05-01T12:00',
    '2019-05-01T12:00',
    'unknown',
    '2024-03-04T06:00',
  ]
  const groups = groupEventsByDate(
    days.map((creationDate) => ({ creationDate })),
    DateTime.fromISO('2024-03-04T10:00'),
  )
  expect(groups.map(({ label, events }) => `${label}: ${events.length}`)).toEqual([
    'Zukunft: 1',
    'Heute, Montag: 2',
    'Gestern, Sonntag: 1',
    // Even if last week was in another month.
    'Letzte Woche, KW 09: 1',
    'Letzter Monat, Februar: 1',
    'Dieses Jahr, Januar: 1',
    'Letztes Jahr, 2023: 1',
    '2019: 1',
    'Unbekannt: 1',
    'Heute, Montag: 1',
  ])
})
