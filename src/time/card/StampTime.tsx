import type { DateTime } from 'luxon'
import { useEffect, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { useEntityEvents } from '../../data/events.tsx'
import { formatDateTime, officeDayOf, readTime } from '../../i18n/dates.ts'
import { t, useLanguage, useT } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import { useLeftBehind } from '../../ui/stack/LeftBehind.tsx'
import { useInputKeeper, useKeptInput } from '../../ui/stack/leaving.ts'
import type { Person } from '../project/projectTimeFields.ts'
import { momentOfStamp, type StampPlace } from './stamps.ts'
import css from './TimeCardDayDetails.module.css'
import { placeOfTime, placeOfTimeField, UnsavedTimeCheck } from './UnsavedTimeCheck.tsx'
import { type Answer, afterAnswer, isContested, learnTime, type UnsavedTime } from './useCorrectStamp.ts'

interface Props {
  id: number
  label: string
  /** The day that the stamp counts for, as an ISO date. */
  day: string
  at: DateTime
  isProposed: boolean
  place: StampPlace
  person: Person
  disabled: boolean
  /** `since`: when the user has last seen the stored time. */
  onCorrect: (at: DateTime, known: UnsavedTime['known'], since: number) => Promise<Answer>
}

/** A time that was sent. Once accepted, it is shown until the reloaded card contains another time than `instead`. */
interface Sent {
  text: string
  instead?: number
}

/** The time of a stamp. A changed time is sent when the user leaves the field; Escape restores the previous one. */
export function StampTime({ id, label, day, at, isProposed, place, person, disabled, onCorrect }: Props) {
  const t = useT()
  const locale = useLanguage()
  const { input: unsaved, get, keep } = useKeptInput<UnsavedTime>(placeOfTime(id))
  const { keep: keepField } = useInputKeeper<boolean>(placeOfTimeField(id))
  useEffect(() => {
    keepField(true, false)
    return () => keepField(undefined)
  }, [keepField])
  const { add } = useLeftBehind()
  const [sent, setSent] = useState<Sent>()
  const [restarts, setRestarts] = useState(0)
  /** A new stamp has the focus, unless the user has continued elsewhere while it was being saved. */
  const [isNew] = useState(() => isProposed && document.activeElement === document.body)
  const latestAt = useLatest(at.toMillis())
  if (sent?.instead !== undefined && sent.instead !== at.toMillis()) setSent(undefined)
  const known = sent?.text ?? at.toFormat('HH:mm')
  const shown = unsaved?.text ?? known
  const wanted = momentOfStamp(readTime(shown), at, place)
  const { before, after } = place
  const objection =
    shown === known
      ? undefined
      : before && wanted <= before
        ? t('STATISTIC.TIMECARD.ONLY_AFTER', { time: before.toFormat('HH:mm') })
        : after && wanted >= after
          ? t('STATISTIC.TIMECARD.ONLY_BEFORE', { time: after.toFormat('HH:mm') })
          : undefined
  const notSaved =
    shown === known
      ? undefined
      : unsaved?.theirs
        ? // The field is narrow and cuts off the end.
          `${unsaved.theirs} | ${t('MASK.RECORD_CHANGED')}`
        : shown === unsaved?.refused
          ? unsaved.isSentLater
            ? t('MASK.SAVED_LATER')
            : t('MASK.NOT_SAVED_YET', { name: label })
          : undefined
  const check = () => add(placeOfTime(id), <UnsavedTimeCheck {...{ id, label, day, person }} />)
  const send = async () => {
    if (objection) {
      // The user can correct the neighbouring stamp next, for example the end of a break that they move.
      keep({ known: learnTime(known), ...unsaved, text: shown, refused: shown, isSentLater: true })
      return check()
    }
    // While a time is being sent, it is not stored yet.
    if (shown === known) return sent && sent.instead === undefined ? undefined : keep(undefined)
    const seen = unsaved?.known ?? learnTime(known)
    if (isContested(known, seen)) {
      keep({ text: shown, known: seen, theirs: known })
      return check()
    }
    const sending: Sent = { text: shown }
    setSent(sending)
    const typed: UnsavedTime = { text: shown, known: learnTime(shown, seen), sending: shown }
    keep(typed)
    const answer = await onCorrect(wanted, typed.known, unsaved?.refused ? 0 : Date.now())
    const isAccepted = answer === 'stored'
    if (isAccepted && place.isFirst) tellOtherDay(wanted, day)
    keep(afterAnswer(answer, typed, get()))
    if (!isAccepted) check()
    const answered = isAccepted ? { ...sending, instead: latestAt.current } : undefined
    // The user may have sent a later change in the meantime, which stays.
    setSent((last) => (last === sending ? answered : last))
  }
  useEntityEvents((event) => {
    if (event.type === 'delete' && event.entity === 'userPresenceTimeInfoItem' && event.ids.includes(id))
      keep(undefined)
  })
  /** If the user returns to the field or types, they have seen the correction that its message names. */
  const decide = () => (unsaved?.theirs ? learnTime(unsaved.theirs, unsaved.known) : unsaved?.known)
  const within = useFocusWithin({
    onEnter: () => unsaved?.theirs && keep({ ...unsaved, known: decide()! }),
    onLeave: () => void send(),
  })
  return (
    <div
      className={css.time}
      {...within}
      onKeyDownCapture={(event) => {
        const text = event.currentTarget.querySelector('input')?.value
        if (event.key !== 'Escape' || text === known) return
        event.stopPropagation()
        // A time that the server could not store yet stays. A second Escape discards it.
        const waiting = unsaved?.refused
        keep(waiting && waiting !== text ? { ...unsaved, text: waiting } : undefined)
        setRestarts(restarts + 1)
      }}
    >
      <TimeInput
        // A new key creates a new input, because the old one would keep a half-typed time.
        key={restarts}
        autoFocus={isNew || restarts > 0}
        // The end of a night shift is on another day.
        label={wanted.toISODate() === day ? label : `${label} (${wanted.setLocale(locale).toFormat('ccc')})`}
        value={shown}
        isProposed={isProposed && shown === known}
        disabled={disabled}
        error={objection ?? notSaved}
        onChange={({ target }) => keep({ ...unsaved, known: decide() ?? learnTime(known), text: target.value })}
      />
    </div>
  )
}

/** Abroad, the typed time can be on another day of the office. The presence then moves to that day of the card. */
function tellOtherDay(at: DateTime, shown: string) {
  const day = officeDayOf(at)
  if (day.toISODate() !== shown)
    notify({ text: t('TIME_TRACKER.DIALOG.COUNTS_FOR', { day: formatDateTime(day, 'cccc, dd.MM.') }) })
}
