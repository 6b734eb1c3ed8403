import { DateTime } from 'luxon'
import { onDayOf } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import type { Stamp } from '../tracker/useTimeTracker.ts'
import type { CardDay, CardStamp } from './timeCard.ts'

/** The stamps that can follow the last one of a day. A presence that begins in the future could not be ended today. */
export function possibleStamps({ id, blocks }: Pick<CardDay, 'id' | 'blocks'>, today: string): Stamp[] {
  const last = blocks.at(-1)?.at(-1)
  if (!last || last.kind === 'TAG_BEENDET') return id > today ? [] : ['start']
  return last.kind === 'PAUSENBEGINN' ? ['resume'] : ['pause', 'stop']
}

const WORK_DAY = { hours: 8 }

/** A shift over midnight can last this long after its previous stamp. Earlier times are more likely typing errors. */
const LONGEST = { hours: 12 }

/**
 * The proposed time of a new stamp. On the day of the last stamp it is the present time, as when people stamp for
 * themselves: a break that ended a minute after its start would be paid as work. On later days it is a minute after the
 * last stamp, or for going home, eight hours after the start if there is only one. A first stamp is at 9:00, but not in
 * the future. Undefined if the day has no time left. Only a night shift that already has stamps on the next day
 * continues there.
 */
export function nextStampTime(stamp: Stamp, day: DateTime, all: readonly CardStamp[], now: DateTime) {
  const end = day.endOf('day')
  // A forgotten break that was only ended days later is no night shift: new stamps stay on its day.
  const late = all.findIndex(
    ({ kind, at }, index) => kind === 'PAUSENENDE' && index && at > end && at > all[index - 1]!.at.plus(LONGEST),
  )
  const stamps = late < 0 ? all : all.slice(0, late)
  const last = stamps.at(-1)?.at
  const isToday = now.hasSame(last ?? day, 'day')
  if (!last) {
    const nine = day.set({ hour: 9 })
    return (isToday ? DateTime.min(nine, now) : nine).startOf('minute')
  }
  const isNextDay = last > end
  if (isNextDay && stamp === 'start') return undefined
  const next = last.plus({ minutes: 1 })
  const starts = stamps.filter(({ kind }) => kind === 'MANUELL')
  const evening = stamp === 'stop' && starts.length === 1 ? starts[0]!.at.plus(WORK_DAY) : next
  const time = DateTime.max(isToday ? now : evening, next)
  if (isNextDay || time < end) return time.startOf('minute')
  return last.hasSame(end, 'minute') ? undefined : end
}

/**
 * The moment of a typed time. It is on the day of the stamp before it in the same presence, or during a night shift on
 * the next day. The first stamp of a presence stays on its day.
 */
export function momentOfStamp(time: DateTime, at: DateTime, { isFirst, before, after }: StampPlace) {
  const on = (day: DateTime) => onDayOf(day, time)
  if (isFirst || !before) return on(at)
  const next = on(before.plus({ days: 1 }))
  const isNextDay = on(before) <= before && next <= before.plus(LONGEST) && !(after && next >= after)
  return isNextDay ? next : on(before)
}

export interface StampPlace {
  /** Whether the stamp begins a presence. */
  isFirst: boolean
  /** The neighbouring stamps, which limit this one. */
  before?: DateTime
  after?: DateTime
}

/** Why a stamp cannot be at this moment. */
export function objectionTo(moment: DateTime, { before, after }: StampPlace) {
  if (before && moment <= before) return t('STATISTIC.TIMECARD.ONLY_AFTER', { time: before.toFormat('HH:mm') })
  if (after && moment >= after) return t('STATISTIC.TIMECARD.ONLY_BEFORE', { time: after.toFormat('HH:mm') })
}

/** The place of a stamp among all stamps of a month. A night shift is limited by the next day. */
export function placeOfStamp({ id }: CardStamp, days: readonly Pick<CardDay, 'blocks'>[]): StampPlace {
  const blocks = days.flatMap((day) => day.blocks)
  const stamps = blocks.flat()
  const index = stamps.findIndex((stamp) => stamp.id === id)
  return {
    isFirst: blocks.some(([first]) => first?.id === id),
    before: stamps[index - 1]?.at,
    after: stamps[index + 1]?.at,
  }
}
