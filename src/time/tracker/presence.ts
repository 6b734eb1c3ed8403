import { DateTime } from 'luxon'
import type { RecordOf } from '../../model/fields.ts'

/** What the server knows of somebody's presence. */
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

/** Not begun yet, at work, on a break, gone. */
export type TimeTrackerState = 'initial' | 'running' | 'paused' | 'stopped'

export interface TimeTrackerResult {
  state: TimeTrackerState
  isPresent: boolean
  presentSince?: DateTime
  pausedSince?: DateTime
  stoppedSince?: DateTime
  lastPauseFinished?: DateTime
  /** Minutes since the last check-in; none for who has gone. */
  totalPresent: number
  /** Minutes of all breaks of the day, the running one included. */
  totalPaused: number
  /** Minutes of presence without the breaks. */
  totalWorked: number
}

/** Who is present for longer has forgotten to check out. */
export const MAX_PRESENT_HOURS = 20
export const isPresentTooLong = ({ totalPresent }: Pick<TimeTrackerResult, 'totalPresent'>) =>
  totalPresent > MAX_PRESENT_HOURS * 60

/** What a presence record means at a moment. Who has none has not begun yet. */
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
  const minutesSince = (since: DateTime | undefined) =>
    since ? Math.max(0, Math.floor(now.startOf('minute').diff(since).as('minutes'))) : 0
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
    // Whoever came a second time today may have had longer breaks before than he is here now.
    totalWorked: Math.max(0, totalPresent - totalPaused),
  }
}

/**
 * When the day of somebody who checks out has ended, where that is not now: who forgot it yesterday is offered the end
 * of that day's work. `workDayEnd` is a time: 17:00.
 */
export function suggestTrackerDialogTime(result: TimeTrackerResult, workDayEnd: string) {
  const { presentSince } = result
  if (!presentSince || !isPresentTooLong(result)) return undefined
  const { hour, minute } = DateTime.fromFormat(workDayEnd, 'HH:mm')
  return presentSince.hour < hour
    ? presentSince.set({ hour, minute, second: 0, millisecond: 0 })
    : presentSince.plus({ minutes: 1 })
}

/** The stamp before which no other can lie. */
export function earliestStamp({ state, presentSince, lastPauseFinished, stoppedSince }: TimeTrackerResult) {
  if (state === 'stopped') return stoppedSince
  const before = [presentSince, lastPauseFinished].filter((moment) => !!moment)
  return state === 'running' && before.length ? DateTime.max(...before) : undefined
}
