import { useRef } from 'react'
import { useReadRecords } from '../../data/readRecords.ts'
import { readMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import type { ProjectTimeValues } from './projectTimeFields.ts'
import { useBooksForSeveral } from './useBookForSeveral.ts'

/**
 * Returns a function that asks before the same time is booked twice: while the form was open, it may have been booked on
 * another device or by a colleague.
 */
export function useConfirmBooked(mask: MaskConfig) {
  const isForSeveral = useBooksForSeveral(mask)
  const read = useReadRecords()
  const { confirm } = useDialogs()
  /** If the answer to the first attempt is lost, the next one would find its own entry. */
  const isSettled = useRef(false)
  return async ({ timeTrackingKind, user, users, comment, project, ...values }: ProjectTimeValues) => {
    if (isSettled.current || timeTrackingKind !== 'VON_BIS') return true
    const start = readMoment(values.startDateTime).startOf('minute')
    const people = isForSeveral ? (users ?? []) : [user]
    // Without an answer, the save fails and says so.
    const entries = await read({
      untyped: true,
      entity: 'timeTracking',
      data: {
        id: null,
        endDateTime: null,
        comment: null,
        project: { id: null },
        user: { id: null, displayName: null },
      },
      filter: [
        { userId: { $in: people.map((person) => person?.id) } },
        { startDateTime: { $gte: start.toISO() } },
        { startDateTime: { $lt: start.plus({ minutes: 1 }).toISO() } },
      ],
      background: true,
    }).catch(() => [])
    const same = entries.find(
      (entry) =>
        readMoment(entry.endDateTime).hasSame(readMoment(values.endDateTime), 'minute') &&
        (comment ? entry.comment === comment : !!project && entry.project?.id === project.id),
    )
    isSettled.current =
      !same ||
      (await confirm({
        title: t('TIME_TRACKER.BOOKED_ALREADY.TITLE'),
        description: t('TIME_TRACKER.BOOKED_ALREADY.DESCRIPTION', { name: same.user?.displayName }),
        confirmLabel: t('ALERTS.MAYBE_SAVED.REPEAT'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      }))
    return isSettled.current
  }
}
