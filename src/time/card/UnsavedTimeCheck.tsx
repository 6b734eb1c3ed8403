import { DateTime } from 'luxon'
import { useEffect } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { tellGone } from '../../masks/preview/unsentChanges.tsx'
import { useLeftBehind } from '../../ui/stack/LeftBehind.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import type { Person } from '../project/projectTimeFields.ts'
import { useTimeCard } from './timeCard.ts'

/** A typed time that is not stored yet. It stays when the user selects another day. */
export interface UnsavedTime {
  text: string
  /** The text that the server has refused. It is sent again when the user next leaves the field. */
  refused?: string
  /**
   * The time that the user has seen or sent before. Another one is somebody else's correction. The same as `text` while it
   * is being sent.
   */
  instead?: string
  /** Somebody else's correction that the message below the field shows. */
  theirs?: string
}

export const placeOfTime = (stampId: number) => `time of stamp ${stampId}`
/** Set while the field of the time is on the screen. */
export const placeOfTimeField = (stampId: number) => `field of stamp ${stampId}`

interface Props {
  id: number
  label: string
  /** The day that the stamp counts for, as an ISO date. */
  day: string
  person: Person
}

/**
 * Follows the stamp of an unsaved time, also after the user has selected another month. The server may have stored the
 * time although its answer was lost, or somebody may have deleted the stamp. A message names the time while its field is
 * not on the screen.
 */
export function UnsavedTimeCheck({ id, label, day, person }: Props) {
  const place = placeOfTime(id)
  const { remove } = useLeftBehind()
  const { input: unsaved, keep } = useKeptInput<UnsavedTime>(place)
  const { input: isShown } = useKeptInput<boolean>(placeOfTimeField(id))
  const { days, pending, failed } = useTimeCard(person.id, DateTime.fromISO(day))
  const stamp = days.flatMap(({ blocks }) => blocks.flat()).find((one) => one.id === id)
  const isGone = !stamp && days.length > 0 && !pending && !failed
  const isOver = !unsaved || isGone || stamp?.at.toFormat('HH:mm') === unsaved.text
  const name = `${formatDateTime(day, 'dd.MM.yyyy')} ${label}: ${unsaved?.text}`
  const isSending = unsaved?.instead === unsaved?.text
  const isHidden = !isOver && !isSending && !isShown && (failed || days.length > 0)
  useEffect(() => {
    if (!isHidden) return
    const key = notify({ text: t('MASK.NOT_SAVED_YET', { name }), autoHideDuration: null })
    return () => closeNotice(key)
  }, [isHidden, name])
  useEffect(() => {
    if (!isOver) return
    if (unsaved && isGone) tellGone({ name })
    keep(undefined)
    remove(place)
  })
  return null
}
