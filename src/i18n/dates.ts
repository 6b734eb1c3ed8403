import { DateTime } from 'luxon'
import { reportProblem } from '../lib/invariant.ts'
import { language, type TextKey, t, textOf } from './texts.ts'

/** The named formats. Their patterns are translated texts, so each language has its own. */
type DateTimeFormat = 'TIME_SIMPLE' | 'DATE' | 'DATE_SIMPLE_2YEAR' | 'DATE_TIME_SIMPLE' | 'DATE_SIMPLE_4YEAR'

/** DIFF is the length of a period, PERIOD its start and end. */
type PeriodFormat = 'DIFF' | 'PERIOD'

/** The relative ranges that date filters can store instead of fixed dates, with their labels. */
export const dateRangePresets = {
  today: 'COMMON.TODAY',
  todayAndPast: 'COMMON.TODAY_AND_PAST',
  currentWeek: 'COMMON.THIS_WEEK',
  currentMonth: 'COMMON.THIS_MONTH',
  currentYear: 'COMMON.THIS_YEAR',
} as const satisfies Record<string, TextKey>
export type DateRangePreset = keyof typeof dateRangePresets

/** The format of dates with a time in records: 2024-03-05T14:07:09.123+01:00. */
export const DateFormat = { DEFAULT: "yyyy-MM-dd'T'HH:mm:ss.SSSZZ" } as const

export const readMoment = (text: unknown) => DateTime.fromISO(String(text ?? ''))
/** Writes a moment as `DateFormat.DEFAULT`, but much faster than `toFormat` with that pattern. */
export const writeMoment = (moment: DateTime) => moment.toISO()?.replace(/Z$/, '+00:00') ?? String(moment)

type DateInput = string | Date | DateTime | null | undefined

const readDate = (date: DateInput) => {
  if (DateTime.isDateTime(date)) return date
  return date instanceof Date ? DateTime.fromJSDate(date) : DateTime.fromISO(date ?? '')
}

/** The time zone of the company's office. */
const OFFICE = 'Europe/Berlin'
const HOUR = 3_600_000

/**
 * Corrects a stored date of which only the day is shown. Days are stored as midnight of the office or of UTC, which is
 * another time for users abroad. A date with any other time is a moment: its local day counts.
 */
export function asDay(date: DateTime) {
  // Most moments are not a full hour, and converting them would be slow.
  if (!date.isValid || date.toMillis() % HOUR || isMidnight(date)) return date
  return storedMidnight(date)?.setZone(date.zone, { keepLocalTime: true }) ?? date
}
const isMidnight = (moment: DateTime) => +moment === +moment.startOf('day')
const storedMidnight = (date: DateTime) => [date.setZone(OFFICE), date.toUTC()].find(isMidnight)

/** Moves a stored day. The clock changes of the office count, not those of the user's place. */
export const moveDay = (date: DateTime, days: number) =>
  (storedMidnight(date) ?? date).plus({ days }).setZone(date.zone)

/** The day of a stored date, such as a birthday, as an ISO date. The first moment of 1970 means "no date". */
export function dayOf(date: string | null | undefined) {
  const stored = readDate(date)
  return stored.isValid && stored.toMillis() !== 0 ? asDay(stored).toISODate() : null
}

/** Midnight of a day in the office, where days are stored. */
export const atOffice = (day: DateTime) => day.setZone(OFFICE, { keepLocalTime: true })

/** The moments as which a day can be stored: midnight of the office or of UTC. */
export const storedAs = (day: DateTime) => [atOffice(day), day.setZone('utc', { keepLocalTime: true })]

/** The day of a moment in the office, where working times are counted. */
export const officeDayOf = (moment: DateTime) => moment.setZone(OFFICE).startOf('day')

/** Reads a time of day such as "09:30". In UTC, because a clock change of today would shift the hour. */
export const readTime = (text: string) => DateTime.fromFormat(text, 'HH:mm', { zone: 'utc' })
/** Combines the date of `day` with the time of day of `time`. */
export const onDayOf = (day: DateTime, time: DateTime) =>
  day.set({ hour: time.hour, minute: time.minute, second: 0, millisecond: 0 })

/** Whether a pattern contains hours or minutes. */
const hasTime = (pattern: string) => /[Hhm]/.test(pattern)

/**
 * Formats a date or, with `periodEnd`, a period. Any other format is used as a pattern. Returns undefined without a
 * valid date; 1970-01-01 counts as none, because the server sends it for empty dates. A text is read as a day if the
 * format has no time; pass a DateTime for the day of a moment.
 */
export function formatDateTime(
  date: DateInput,
  format: DateTimeFormat | PeriodFormat | (string & {}),
  { periodEnd, isWholeDay = false }: { periodEnd?: DateInput; isWholeDay?: boolean } = {},
) {
  const isPeriod = format === 'DIFF' || format === 'PERIOD'
  const pattern = patternOf(format === 'DATE' ? (isWholeDay ? 'DATE_SIMPLE_2YEAR' : 'DATE_TIME_SIMPLE') : format)
  const isDay = typeof date === 'string' && !isPeriod && !hasTime(pattern)
  const start = isDay ? asDay(readDate(date)) : readDate(date)
  if (!start.isValid || start.toMillis() <= 0) return undefined
  if (isPeriod) {
    const end = readDate(periodEnd)
    if (!end.isValid) return '[invalid period]'
    return format === 'DIFF' ? duration(start, end, isWholeDay) : period(start, end, isWholeDay)
  }
  return write(start, pattern)
}

/** "24.12.", with the year if it is another one. With `hasTime`, a moment of today is written as its time. */
export function formatShortDate(date: DateInput, hasTime = false) {
  const day = typeof date === 'string' && !hasTime ? asDay(readDate(date)) : readDate(date)
  const today = DateTime.now()
  if (hasTime && day.hasSame(today, 'day')) return formatDateTime(day, 'TIME_SIMPLE')
  return formatDateTime(day, day.hasSame(today, 'year') ? 'dd.MM.' : 'dd.MM.yy')
}

const patternOf = (format: string) => textOf('DATE', format) ?? format
const write = (date: DateTime, pattern: string) => date.setLocale(language()).toFormat(pattern)

function period(start: DateTime, end: DateTime, isWholeDay: boolean) {
  const isOneDay = start.hasSame(end, 'day')
  const pattern = patternOf(isWholeDay ? 'DATE_SIMPLE_2YEAR' : 'DATE_TIME_SIMPLE')
  if (isOneDay && isWholeDay) return write(start, pattern)
  return `${write(start, pattern)} - ${write(end, isOneDay ? patternOf('TIME_SIMPLE') : pattern)}`
}

function duration(start: DateTime, end: DateTime, isWholeDay: boolean) {
  if (isWholeDay) return `1 ${t('COMMON.DAY')}`
  if (end.toMillis() - start.toMillis() < 60_000) return '0'
  const { days, hours, minutes } = end.diff(start, ['days', 'hours', 'minutes'])
  const parts = (
    [
      [days, 'COMMON.DAY'],
      [hours, 'COMMON.HOUR'],
      [Math.floor(minutes), 'COMMON.MINUTE'],
    ] as const
  ).flatMap(([count, key]) => (count > 0 ? [`${count} ${t(key, { count })}`] : []))
  const last = parts.pop()
  return parts.length ? `${parts.join(', ')}, ${t('COMMON.AND')} ${last}` : last
}

/** The numeric date format of each locale. */
const LOCALES_BY_PATTERN = {
  'dd/MM/yyyy': `
    ar-AE ar-BH ar-EG ar-IQ ar-JO ar-KW ar-LB ar-LY ar-OM ar-QA ar-SY ar-YE br-FR ca-ES co-FR cy-GB en-BZ en-CA
    en-GB en-IE en-JM en-TT es-AR es-BO es-CO es-CR es-DO es-EC es-ES es-GT es-HN es-MX es-NI es-PE es-PR es-PY
    es-SV es-UY es-VE fr-FR fr-LU fr-MC ga-IE gd-GB gsw-FR he-IL id-ID it-IT lb-LU lo-LA mi-NZ ms-BN ms-MY mt-MT
    oc-FR qut-GT quz-BO quz-EC quz-PE rm-CH syr-SY ur-PK vi-VN wo-SN`,
  'dd.MM.yyyy': `
    az-Cyrl-AZ az-Latn-AZ be-BY de-AT de-CH de-DE de-LI de-LU fr-CH hy-AM it-CH ka-GE kk-KZ mk-MK nb-NO nn-NO
    ro-RO ru-RU se-NO sma-NO smj-NO tr-TR tt-RU uk-UA uz-Cyrl-UZ`,
  'd.M.yyyy': `
    bs-Cyrl-BA bs-Latn-BA cs-CZ fi-FI hr-HR is-IS se-FI sl-SI smn-FI sms-FI sr-Cyrl-BA sr-Cyrl-CS sr-Cyrl-ME
    sr-Cyrl-RS sr-Latn-BA sr-Latn-CS sr-Latn-ME sr-Latn-RS sv-FI`,
  'dd-MM-yyyy': `
    ar-DZ ar-MA ar-TN arn-CL as-IN da-DK en-IN es-CL fo-FO hi-IN kl-GL kok-IN mr-IN pt-PT sa-IN ta-IN
    tzm-Latn-DZ`,
  'd/M/yyyy': 'am-ET el-GR en-MY en-SG ha-Latn-NG ig-NG iu-Cans-CA pt-BR th-TH yo-NG zh-HK zh-MO zh-SG',
  'yyyy-MM-dd': 'fr-CA km-KH ko-KR pl-PL se-SE si-LK sma-SE smj-SE sq-AL sv-SE',
  'M/d/yyyy': 'en-PH en-US en-ZW es-US fil-PH moh-CA ne-NP rw-RW sw-KE',
  'yyyy/MM/dd': 'af-ZA en-ZA eu-ES ja-JP nso-ZA tn-ZA xh-ZA zu-ZA',
  'dd-MM-yy': 'bn-BD bn-IN gu-IN kn-IN ml-IN or-IN pa-IN te-IN',
  'dd/MM/yy': 'ar-SA dv-MV gl-ES prs-AF ps-AF',
  'yyyy/M/d': 'bo-CN ii-CN mn-Mong-CN zh-CN zh-TW',
  'd/MM/yyyy': 'en-AU en-NZ fr-BE iu-Latn-CA nl-BE',
  'dd.MM.yy': 'ba-RU ky-KG tg-Cyrl-TJ tk-TM',
  'd. M. yyyy': 'dsb-DE hsb-DE sk-SK',
  'MM/dd/yyyy': 'es-PA fa-IR',
  'd-M-yyyy': 'fy-NL nl-NL',
  'dd.M.yyyy': 'bg-BG',
  'd.MM.yyyy': 'et-EE',
  'd.M.yyyy.': 'hr-BA',
  'yyyy. MM. dd.': 'hu-HU',
  'yyyy.MM.dd': 'lt-LT',
  'yyyy.MM.dd.': 'lv-LV',
  'yy.MM.dd': 'mn-MN',
  'MM.dd.yyyy': 'sah-RU',
  'yyyy-M-d': 'ug-CN',
  'dd/MM yyyy': 'uz-Latn-UZ',
}

const LOCALE_DATE_PATTERNS: Record<string, string> = Object.fromEntries(
  Object.entries(LOCALES_BY_PATTERN).flatMap(([pattern, locales]) =>
    locales
      .trim()
      .split(/\s+/)
      .map((locale) => [locale.toLowerCase(), pattern]),
  ),
)

const withBrowserLocale = (date: DateTime) => date.setLocale(navigator.language)

/** Parses a typed date strictly. Without a pattern, the format of the browser's locale applies. */
export const parseLocaleDate = (
  text: string,
  pattern = LOCALE_DATE_PATTERNS[navigator.language.toLowerCase()] ?? 'dd.MM.yyyy',
) => withBrowserLocale(DateTime.fromFormat(text, pattern))

/** Parses a text "dd.MM.yyyy"; false when it is not a valid date. */
export const parseDateString = (text: string | null | undefined) => {
  const date = parseLocaleDate(text ?? '', 'dd.MM.yyyy')
  return date.isValid && date
}

type DateSectionName = 'future' | 'thisMonth' | 'thisYear' | 'lastYear' | 'before' | 'unknown'
export interface DateSection {
  sectionName: DateSectionName
  sectionLabel: string
  isSectionStart: boolean
}

/** Maps a list that is sorted with the newest first, and passes the date heading of each item. */
export function mapWithDateSections<T, R>({
  items,
  getDate,
  mapFn,
}: {
  items: readonly T[]
  getDate: (item: T) => string | null | undefined
  mapFn: (item: T, section: DateSection) => R
}): R[] {
  const now = DateTime.now()
  const boundaries = [
    ['future', now.plus({ days: 1 }).startOf('day')],
    ['thisMonth', now.startOf('month')],
    ['thisYear', now.startOf('year')],
    ['lastYear', now.minus({ years: 1 }).startOf('year')],
  ] as const
  let previousLabel: string | undefined
  return items.map((item) => {
    const date = asDay(readDate(getDate(item)))
    const sectionName = date.isValid ? (boundaries.find(([, start]) => date >= start)?.[0] ?? 'before') : 'unknown'
    const sectionLabel =
      sectionName === 'lastYear' || sectionName === 'before' ? date.toFormat('yyyy') : t(`DATE_TIME.${sectionName}`)
    const isSectionStart = sectionLabel !== previousLabel
    previousLabel = sectionLabel
    return mapFn(item, { sectionName, sectionLabel, isSectionStart })
  })
}

interface AppointmentDates {
  isWholeDay?: boolean | null
  fromAbsolute?: string | null
  toAbsolute?: string | null
  startDate?: string | null
  endDate?: string | null
}

/**
 * The server sends the day after the last one as the end of a whole-day appointment. Here the last day is the end. Both
 * are days, not moments, so they are the same in every time zone.
 */
export function fixWholeDayAppointmentDates<T extends AppointmentDates>(appointment: T): T {
  if (!appointment.isWholeDay) return appointment
  if (!appointment.fromAbsolute || !appointment.toAbsolute) {
    reportProblem('Unable to fix appointment dates. The "fromAbsolute" and "toAbsolute" properties are missing.')
    return appointment
  }
  const from = readDate(dayOf(appointment.fromAbsolute))
  const to = readDate(dayOf(appointment.toAbsolute))
  const startDate = from.toISO()
  const endDate = (to > from ? to.minus({ days: 1 }) : to).endOf('day').toISO()
  if (appointment.startDate === startDate && appointment.endDate === endDate) return appointment
  return { ...appointment, startDate, endDate }
}
