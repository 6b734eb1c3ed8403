import { DateTime } from 'luxon'
import { useState } from 'react'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import { momentOfStamp, type StampPlace } from './stamps.ts'
import css from './TimeCardDayDetails.module.css'

interface Props {
  label: string
  /** The day that the stamp counts for, as an ISO date. */
  day: string
  at: DateTime
  place: StampPlace
  disabled: boolean
  /** Resolves to whether the server has accepted the change. */
  onCorrect: (at: DateTime) => Promise<boolean>
  onRemove?: () => void
}

/** The time of a stamp. A changed time is sent when the user leaves the field. */
export function StampTime({ label, day, at, place, disabled, onCorrect, onRemove }: Props) {
  const t = useT()
  const locale = useLanguage()
  // The typed text is shown until the reloaded card contains the new time.
  const [typed, setTyped] = useState<{ text: string; instead: number }>()
  const stored = at.toFormat('HH:mm')
  const shown = typed?.instead === at.toMillis() ? typed.text : stored
  // In UTC, because the clock change of today must not shift the typed hour.
  const wanted = momentOfStamp(DateTime.fromFormat(shown, 'HH:mm', { zone: 'utc' }), at, place)
  const { before, after } = place
  const objection =
    shown === stored
      ? undefined
      : before && wanted <= before
        ? t('STATISTIC.TIMECARD.ONLY_AFTER', { time: before.toFormat('HH:mm') })
        : after && wanted >= after
          ? t('STATISTIC.TIMECARD.ONLY_BEFORE', { time: after.toFormat('HH:mm') })
          : undefined
  const send = async () => {
    if (!(await onCorrect(wanted))) setTyped(undefined)
  }
  const leaving = useFocusWithin({ onLeave: () => shown !== stored && !objection && void send() })
  return (
    <div className={css.time} {...leaving}>
      <TimeInput
        // The end of a night shift is on another day.
        label={wanted.toISODate() === day ? label : `${label} (${wanted.setLocale(locale).toFormat('ccc')})`}
        value={shown}
        disabled={disabled}
        error={objection}
        onChange={({ target }) => setTyped({ text: target.value, instead: at.toMillis() })}
        onClear={disabled ? undefined : onRemove}
      />
    </div>
  )
}
