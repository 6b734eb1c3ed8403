import type { DateTime } from 'luxon'
import type { Stamp } from '../tracker/useTimeTracker.ts'
import type { CardDay, CardStamp } from './timeCard.ts'

/** The stamps that can follow the last one of a day. */
export function possibleStamps({ blocks }: Pick<CardDay, 'blocks'>): Stamp[] {
  const last = blocks.at(-1)?.at(-1)
  if (!last || last.kind === 'TAG_BEENDET') return ['start']
  return last.kind === 'PAUSENBEGINN' ? ['resume'] : ['pause', 'stop']
}

const WORK_DAY = { hours: 8 }

/**
 * The proposed time of a new stamp: 9:00 for the first, eight hours after the start for going home, otherwise a minute
 * after the last stamp. Never in the future. Undefined if the day has no time left.
 */
export function nextStampTime(stamp: Stamp, day: DateTime, stamps: readonly CardStamp[], now: DateTime) {
  const ofDay = stamps.filter(({ at }) => at.hasSame(day, 'day'))
  const last = ofDay.at(-1)?.at
  const notBeyondNow = (time: DateTime) => (time > now && now.hasSame(day, 'day') ? now : time)
  if (!last) return notBeyondNow(day.set({ hour: 9 })).startOf('minute')
  const next = last.plus({ minutes: 1 })
  const starts = ofDay.filter(({ kind }) => kind === 'MANUELL')
  const evening = stamp === 'stop' && starts.length === 1 ? starts[0]!.at.plus(WORK_DAY) : next
  const wanted = notBeyondNow(evening)
  const time = wanted > next ? wanted : next
  const end = day.endOf('day')
  if (time < end) return time.startOf('minute')
  return ofDay.some(({ at }) => at.hasSame(end, 'minute')) ? undefined : end
}

/** The neighbouring stamps, between which this one must stay. */
export function neighboursOf({ id }: CardStamp, stamps: readonly CardStamp[]) {
  const place = stamps.findIndex((stamp) => stamp.id === id)
  return { before: stamps[place - 1]?.at, after: stamps[place + 1]?.at }
}
