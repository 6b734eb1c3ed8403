import { asDay, atOffice, readMoment, writeMoment } from '../i18n/dates.ts'

export const startOfDay = (date: string) => asDay(readMoment(date)).startOf('day')

/** Counts the calendar days between two stored dates, and ignores the time of day. */
export const daysBetween = (start: string, end: string) =>
  Math.round(startOfDay(end).diff(startOfDay(start), 'days').days)

export const addDays = (start: string, days: number) => writeMoment(atOffice(startOfDay(start).plus({ days })))
