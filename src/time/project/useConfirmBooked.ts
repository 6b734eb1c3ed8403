import { DateTime } from 'luxon'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { dayOf, readMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { bookedHours } from './bookedTime.ts'
import type { ProjectTimeValues } from './projectTimeFields.ts'
import { useBooksForSeveral } from './useBookForSeveral.ts'

/**
 * Returns a function that asks before the same time is booked twice: it may have been booked on another device, by a
 * colleague, or by an attempt whose answer was lost.
 */
export function useConfirmBooked(mask: MaskConfig) {
  const isForSeveral = useBooksForSeveral(mask)
  const read = useReadRecords()
  const { confirm } = useDialogs()
  return async (values: ProjectTimeValues) => {
    const { user, users, comment, project, customer } = values
    const people = isForSeveral ? (users ?? []) : [user]
    const { filter, isSameTime } = values.timeTrackingKind === 'VON_BIS' ? timesLike(values) : amountsLike(values)
    const request = {
      untyped: true,
      entity: 'timeTracking',
      data: { ...timeFields, ...workFields, user: { id: null, displayName: null } },
      filter: [{ userId: { $in: people.map((person) => person?.id) } }, ...filter],
      background: true,
    } as const
    // Without an answer, the save fails and says so.
    const entries = await read(request, WHOLE_LIST).catch(() => [])
    const isSameWork = (entry: AnyRecord) =>
      comment ? entry.comment === comment : entry.project?.id === project?.id && entry.customer?.id === customer?.id
    const same = entries.find((entry) => isSameTime(entry) && isSameWork(entry))
    return (
      !same ||
      confirm({
        title: t('TIME_TRACKER.BOOKED_ALREADY.TITLE'),
        description: t('TIME_TRACKER.BOOKED_ALREADY.DESCRIPTION', { name: same.user?.displayName }),
        confirmLabel: t('ALERTS.MAYBE_SAVED.REPEAT'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      })
    )
  }
}

const timeFields = { id: null, timeTrackingKind: null, date: null, endDateTime: null, amount: null } as const
const workFields = { comment: null, project: { id: null }, customer: { id: null } } as const

/** Finds entries with the same start and end. */
function timesLike({ startDateTime, endDateTime }: ProjectTimeValues) {
  const start = readMoment(startDateTime).startOf('minute')
  return {
    filter: [
      { startDateTime: { $gte: start.toISO() } },
      { startDateTime: { $lt: start.plus({ minutes: 1 }).toISO() } },
    ],
    isSameTime: (entry: AnyRecord) => readMoment(entry.endDateTime).hasSame(readMoment(endDateTime), 'minute'),
  }
}

/** Finds entries with the same amount of hours on the same day and project. */
function amountsLike(values: ProjectTimeValues) {
  const day = DateTime.fromISO(values.date)
  return {
    // A day can be stored as midnight of another time zone.
    filter: [
      { date: { $gte: day.minus({ days: 1 }).toISODate() } },
      { date: { $lt: day.plus({ days: 2 }).toISODate() } },
    ],
    isSameTime: (entry: AnyRecord) =>
      entry.timeTrackingKind === 'ANZAHL' &&
      dayOf(entry.date) === day.toISODate() &&
      bookedHours(entry) === bookedHours(values) &&
      entry.project?.id === values.project?.id,
  }
}
