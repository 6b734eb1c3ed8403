import { DateTime } from 'luxon'
import { language, t } from '../../i18n/texts.ts'

/** The headings of a history, from the future back to earlier years. "KW" is the calendar week. */
const headings = [
  ['future', (now: DateTime) => now.plus({ days: 1 }).startOf('day')],
  ['today', (now: DateTime) => now.startOf('day'), 'cccc'],
  ['yesterday', (now: DateTime) => now.minus({ days: 1 }).startOf('day'), 'cccc'],
  ['thisWeek', (now: DateTime) => now.startOf('week'), 'cccc'],
  ['lastWeek', (now: DateTime) => now.minus({ weeks: 1 }).startOf('week'), "'KW' WW"],
  ['thisMonth', (now: DateTime) => now.startOf('month'), 'LLLL'],
  ['lastMonth', (now: DateTime) => now.minus({ months: 1 }).startOf('month'), 'LLLL'],
  ['thisYear', (now: DateTime) => now.startOf('year'), 'LLLL'],
  ['lastYear', (now: DateTime) => now.minus({ years: 1 }).startOf('year'), 'yyyy'],
] as const

function headingOf(creationDate: string, now: DateTime) {
  const date = DateTime.fromISO(creationDate).setLocale(language())
  if (!date.isValid) return t('DATE_TIME.unknown')
  const [name, , format] = headings.find(([, start]) => date >= start(now)) ?? []
  if (!name) return date.toFormat('yyyy')
  return [
    t(`DATE_TIME.${name}`),
    ...(format ? [date.toFormat(format.replace('KW', t('COMMON.CALENDAR_WEEK_SHORT')))] : []),
  ].join(', ')
}

/** Groups events under headings and keeps their order, so a heading can appear more than once. */
export function groupEventsByDate<Event extends { creationDate: string }>(
  events: readonly Event[],
  now: DateTime = DateTime.now(),
) {
  const groups: { label: string; events: Event[] }[] = []
  for (const event of events) {
    const label = headingOf(event.creationDate, now)
    const last = groups.at(-1)
    if (last?.label === label) last.events.push(event)
    else groups.push({ label, events: [event] })
  }
  return groups
}
