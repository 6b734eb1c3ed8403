import { asDay, atOffice, readMoment, writeMoment } from '../i18n/dates.ts'

const startOf = (date: string) => asDay(readMoment(date)).startOf('day')

/** Counts the calendar days between two stored dates, and ignores the time of day. */
export const daysBetween = (start: string, end: string) => Math.round(startOf(end).diff(startOf(start), 'days').days)

export const addDays = (start: string, days: number) => writeMoment(atOffice(startOf(start).plus({ days })))
