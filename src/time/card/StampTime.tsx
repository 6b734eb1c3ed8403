import { DateTime } from 'luxon'
import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import css from './TimeCardDayDetails.module.css'

interface Props {
  label: string
  at: DateTime
  /** The neighbouring stamps, which limit this one. */
  before?: DateTime
  after?: DateTime
  disabled: boolean
  /** Resolves to whether the server has accepted the change. */
  onCorrect: (at: DateTime) => Promise<boolean>
  onRemove?: () => void
}

/** The time of a stamp. A changed time is sent when the user leaves the field. */
export function StampTime({ label, at, before, after, disabled, onCorrect, onRemove }: Props) {
  const t = useT()
  // The typed text is shown until the reloaded card contains the new time.
  const [typed, setTyped] = useState<{ text: string; instead: number }>()
  const stored = at.toFormat('HH:mm')
  const shown = typed?.instead === at.toMillis() ? typed.text : stored
  // In UTC, because the clock change of today must not shift the typed hour.
  const { hour, minute } = DateTime.fromFormat(shown, 'HH:mm', { zone: 'utc' })
  const wanted = at.set({ hour, minute, second: 0, millisecond: 0 })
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
        label={label}
        value={shown}
        disabled={disabled}
        error={objection}
        onChange={({ target }) => setTyped({ text: target.value, instead: at.toMillis() })}
        onClear={disabled ? undefined : onRemove}
      />
    </div>
  )
}
