import { DateTime } from 'luxon'
import { useState } from 'react'
import { formatDateTime, officeDayOf } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useMinute } from '../../lib/useToday.ts'
import { DateTimeInput } from '../../ui/fields/DateTimeInput.tsx'
import { createOpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { Dialog, DialogContent } from '../../ui/layers/Dialog.tsx'
import text from '../../ui/look/text.module.css'
import css from './DateTimeConfirmDialog.module.css'

interface Props {
  open: boolean
  kind: 'start' | 'stop'
  /** The proposed time; by default now. */
  defaultValue?: DateTime
  /** The previous stamp. */
  earliest?: DateTime
  allowChangeDate: boolean
  onConfirm: (at: DateTime) => void
  onCancel: () => void
}

/** Asks when the working day began or ended. Only for users who may change their own times. */
export function DateTimeConfirmDialog({
  open,
  kind,
  defaultValue,
  earliest,
  allowChangeDate,
  onConfirm,
  onCancel,
}: Props) {
  const t = useT()
  const [proposed] = useState(() => defaultValue ?? DateTime.now())
  const [at, setAt] = useState(proposed)
  const [openEntries] = useState(createOpenEntries)
  // A typed minute that is still to come is accepted as soon as it has begun.
  const thisMinute = useMinute()
  const problem =
    earliest && at < earliest
      ? t(`TIME_TRACKER.DIALOG.EARLIEST.${kind}`, {
          time: formatDateTime(earliest.plus({ minutes: 1 }), allowChangeDate ? 'DATE_TIME_SIMPLE' : 'TIME_SIMPLE'),
        })
      : at.startOf('minute').toMillis() > thisMinute
        ? t('TIME_TRACKER.DIALOG.FUTURE')
        : undefined
  const countedDay = officeDayOf(at)
  return (
    <Dialog
      open={open}
      title={t(`TIME_TRACKER.DIALOG.${kind}.title`)}
      onClose={onCancel}
      confirmDisabled={!!problem}
      confirmsWithEnter
      // An invalid text such as "31.02." is not in `at`, so the dialog stays open until it is corrected.
      onConfirm={() => !openEntries.stateOf() && onConfirm(at)}
    >
      <DialogContent>
        <p className={css.question}>{t(`TIME_TRACKER.DIALOG.${kind}.description`)}</p>
        <OpenEntriesContext value={openEntries}>
          <DateTimeInput
            autoFocus
            clearable={false}
            disabledDate={!allowChangeDate}
            isTimeProposed={at === proposed}
            value={at.toJSDate()}
            error={problem && ''}
            // The input keeps the seconds of its initial value, with which the current minute could lie in the future.
            onChange={({ currentTarget }) => setAt(DateTime.fromISO(currentTarget.value).startOf('minute'))}
          />
        </OpenEntriesContext>
        {countedDay.toISODate() !== at.toISODate() && (
          <p className={text.caption}>
            {t('TIME_TRACKER.DIALOG.COUNTS_FOR', { day: formatDateTime(countedDay, 'cccc, dd.MM.') })}
          </p>
        )}
        <p role="alert" className={`${css.problem} ${text.caption} ${text.error}`}>
          {problem}
        </p>
      </DialogContent>
    </Dialog>
  )
}
