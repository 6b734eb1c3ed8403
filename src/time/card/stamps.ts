import type { DateTime } from 'luxon'
import type { Stamp } from '../tracker/useTimeTracker.ts'
import type { CardDay, CardStamp } from './timeCard.ts'

/** What can follow on the last stamp of a day. */
export function possibleStamps({ blocks }: Pick<CardDay, 'blocks'>): Stamp[] {
  const last = blocks.at(-1)?.at(-1)
  if (!last || last.kind === 'TAG_BEENDET') return ['start']
  return last.kind === 'PAUSENBEGINN' ? ['resume'] : ['pause', 'stop']
}

const WORK_DAY = { hours: 8 }

/**
 * When a further stamp of a day is set, for the user to correct: the first at nine, any other a minute after the last
 * one, and who goes home has worked eight hours, though not beyond now. Undefined when the day is full.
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

/** The stamps between which this one has to stay. */
export function neighboursOf({ id }: CardStamp, stamps: readonly CardStamp[]) {
  const place = stamps.findIndex((stamp) => stamp.id === id)
  return { before: stamps[place - 1]?.at, after: stamps[place + 1]?.at }
}
