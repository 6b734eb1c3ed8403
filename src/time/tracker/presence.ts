import { DateTime } from 'luxon'
import type { RecordOf } from '../../model/fields.ts'

export const presenceFields = {
  userId: null,
  isPresent: null,
  presentSinceDate: null,
  pause: null,
  pauseSince: null,
  closingTime: null,
  lastPauseFinished: null,
  workTimeInfo: { breakTime: null },
} as const
export type PresenceRecord = RecordOf<'userPresence', typeof presenceFields>

/** Not started yet, at work, on a break, gone home. */
export type TimeTrackerState = 'initial' | 'running' | 'paused' | 'stopped'

export interface TimeTrackerResult {
  state: TimeTrackerState
  isPresent: boolean
  presentSince?: DateTime
  pausedSince?: DateTime
  stoppedSince?: DateTime
  lastPauseFinished?: DateTime
  /** Minutes since the last check-in; 0 after the user has gone home. */
  totalPresent: number
  /** Minutes of all breaks today, including the current one. */
  totalPaused: number
}

/** After this many hours the user has probably forgotten to check out. */
export const MAX_PRESENT_HOURS = 20
export const isPresentTooLong = ({ totalPresent }: Pick<TimeTrackerResult, 'totalPresent'>) =>
  totalPresent > MAX_PRESENT_HOURS * 60

/** The minutes between the times as they are shown, without seconds. */
const minutesBetween = (start: DateTime, end: DateTime) =>
  end.startOf('minute').diff(start.startOf('minute')).as('minutes')

/** Interprets a presence record at a given time. Without a record the day has not started. */
export function readPresence(record: PresenceRecord | undefined, now: DateTime): TimeTrackerResult {
  const moment = (text: unknown) => {
    const read = DateTime.fromISO(String(text ?? ''))
    return read.isValid ? read : undefined
  }
  const presentSince = moment(record?.presentSinceDate)
  const pausedSince = moment(record?.pauseSince)
  const stoppedSince = moment(record?.closingTime)
  const state = record?.isPresent
    ? record.pause
      ? 'paused'
      : 'running'
    : stoppedSince && presentSince
      ? 'stopped'
      : 'initial'
  const minutesSince = (since: DateTime | undefined) => (since ? Math.max(0, minutesBetween(since, now)) : 0)
  const totalPresent = record?.isPresent ? minutesSince(presentSince) : 0
  const totalPaused =
    state === 'initial'
      ? 0
      : Number(record?.workTimeInfo?.breakTime ?? 0) + (state === 'paused' ? minutesSince(pausedSince) : 0)
  return {
    state,
    isPresent: !!record?.isPresent,
    presentSince,
    pausedSince,
    stoppedSince,
    lastPauseFinished: moment(record?.lastPauseFinished),
    totalPresent,
    totalPaused,
  }
}

/**
 * The minutes of today. The time card has the presences before the current one, and the break that the company deducts
 * from long days.
 */
export function minutesOfDay(
  { presentSince, totalPresent, totalPaused }: TimeTrackerResult,
  { presences, pause }: { presences: readonly { start?: DateTime; end?: DateTime }[]; pause: number },
) {
  const before = presences.map(({ start, end }) =>
    start && end && presentSince && end <= presentSince ? minutesBetween(start, end) : 0,
  )
  const present = before.reduce((sum, minutes) => sum + minutes, totalPresent)
  const paused = Math.max(totalPaused, pause)
  return { present, paused, worked: Math.max(0, present - paused) }
}

/**
 * Proposes when the working day ended if the user forgot to check out: at `workDayEnd` ("17:00") of that day, or a
 * minute after a later check-in. Undefined means now.
 */
export function suggestTrackerDialogTime(result: TimeTrackerResult, workDayEnd: string) {
  const { presentSince } = result
  if (!presentSince || !isPresentTooLong(result)) return undefined
  const { hour, minute } = DateTime.fromFormat(workDayEnd, 'HH:mm')
  return presentSince.hour < hour
    ? presentSince.set({ hour, minute, second: 0, millisecond: 0 })
    : presentSince.plus({ minutes: 1 })
}

/** The earliest time that the next stamp can have. */
export function earliestStamp({ state, presentSince, lastPauseFinished, stoppedSince }: TimeTrackerResult) {
  if (state === 'stopped') return stoppedSince
  const before = [presentSince, lastPauseFinished].filter((moment) => !!moment)
  return state === 'running' && before.length ? DateTime.max(...before) : undefined
}
