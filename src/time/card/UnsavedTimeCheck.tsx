import { DateTime } from 'luxon'
import { useEffect, useEffectEvent } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { useIsSessionEnded } from '../../core/user.tsx'
import { formatDateTime, readTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import { tellGone } from '../../masks/preview/unsentChanges.tsx'
import { useLeftBehind } from '../../ui/stack/LeftBehind.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import type { Person } from '../project/projectTimeFields.ts'
import { momentOfStamp, placeOfStamp } from './stamps.ts'
import { useTimeCard } from './timeCard.ts'
import { afterAnswer, inTurn, type UnsavedTime, useCorrectStamp } from './useCorrectStamp.ts'

export const placeOfTime = (stampId: number) => `time of stamp ${stampId}`
/** Set while the field of the time is on the screen. */
export const placeOfTimeField = (stampId: number) => `field of stamp ${stampId}`

/** The delay before an unanswered time is sent again, in ms. */
const RETRY = 10_000

interface Props {
  id: number
  label: string
  /** The day that the stamp counts for, as an ISO date. */
  day: string
  person: Person
}

/**
 * Follows the stamp of an unsaved time, also after the user has selected another month. The server may have stored the
 * time although its answer was lost, or somebody may have deleted the stamp. If the server did not answer, the time is
 * sent again until it does. If a neighbouring stamp is in the way, the time is sent when that has moved. A message names
 * the time while its field is not on the screen.
 */
export function UnsavedTimeCheck({ id, label, day, person }: Props) {
  const place = placeOfTime(id)
  const { remove } = useLeftBehind()
  const { input: unsaved, get, keep } = useKeptInput<UnsavedTime>(place)
  const { input: isShown } = useKeptInput<boolean>(placeOfTimeField(id))
  const { days, pending, failed, refetch } = useTimeCard(person.id, DateTime.fromISO(day))
  const stamp = days.flatMap(({ blocks }) => blocks.flat()).find((one) => one.id === id)
  const isGone = !stamp && days.length > 0 && !pending && !failed
  const isOver = !unsaved || isGone || stamp?.at.toFormat('HH:mm') === unsaved.text
  const name = `${formatDateTime(day, 'dd.MM.yyyy')} ${label}: ${unsaved?.text}`
  const isSending = unsaved?.sending === unsaved?.text
  const isHidden = !isOver && !isSending && !isShown && (failed || days.length > 0)
  useEffect(() => {
    if (!isHidden) return
    const key = notify({ text: t('MASK.NOT_SAVED_YET', { name }), autoHideDuration: null })
    return () => closeNotice(key)
  }, [isHidden, name])

  const correct = useCorrectStamp(person, day)
  const isEnded = useIsSessionEnded()
  const isWaiting = !isOver && !isEnded && !!unsaved.isSentLater && unsaved.refused === unsaved.text
  const limits = stamp && placeOfStamp(stamp, days)
  const at = limits && unsaved && momentOfStamp(readTime(unsaved.text), stamp.at, limits)
  const isBlocked = !!at && ((limits.before && at <= limits.before) || (limits.after && at >= limits.after))
  const sendAgain = useOneAtATime(async () => {
    if (!isWaiting || !at || isBlocked) return
    const answer = await inTurn(() => correct(id, at, unsaved.known, 0))
    // Until the card contains the time, its field would show the old one.
    if (answer === 'stored') await refetch()
    // The user may have discarded it in the meantime.
    const now = get()
    if (now) keep(afterAnswer(answer, unsaved, now))
  })
  useBackOnline(sendAgain)
  const onTime = useEffectEvent(() => void sendAgain())
  useEffect(() => (isEnded || isBlocked ? () => onTime() : undefined), [isEnded, isBlocked])
  useEffect(() => {
    if (!isWaiting) return
    const timer = setInterval(() => onTime(), RETRY)
    return () => clearInterval(timer)
  }, [isWaiting])

  useEffect(() => {
    if (!isOver) return
    if (unsaved && isGone) tellGone({ name })
    keep(undefined)
    remove(place)
  })
  return null
}
