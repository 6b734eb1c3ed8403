import { DateTime } from 'luxon'
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { notify } from '../../core/notify.ts'
import { useEntityEvents, useEntityEventsContext } from '../../data/events.tsx'
import { useDataMutation } from '../../data/save.ts'
import { formatDateTime, officeDayOf, readTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import { tellGone, useUnsentChanges } from '../../masks/preview/unsentChanges.tsx'
import type { RecordEditor } from '../../masks/saving/recordEditor.ts'
import { useKeptForm, useRecordEditor } from '../../masks/saving/useRecordEditor.ts'
import { useRetries } from '../../masks/saving/useRetries.ts'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import type { Person } from '../project/projectTimeFields.ts'
import { momentOfStamp, objectionTo, placeOfStamp, type StampPlace } from './stamps.ts'
import { type CardStamp, useReadDays } from './timeCard.ts'

export interface EditedStamp {
  stamp: CardStamp
  label: string
  /** The day that the stamp counts for, as an ISO date. */
  day: string
  place: StampPlace
  person: Person
}

const timeOf = ({ at }: CardStamp) => at.toFormat('HH:mm')

/** Changes are sent one after another, so that a slow one cannot overwrite a later one. */
export const inTurn = serialQueue()

/**
 * Edits a stamp as a record with one field, its time. `isSender` is set in a hidden copy: it sends a time that could not be
 * saved before the user left the day.
 */
export function useStampEditor(edited: EditedStamp, isSender = false) {
  const { stamp, label, day, place: limits, person } = edited
  const { id } = stamp
  const time = timeOf(stamp)
  const record = useMemo(() => ({ id, time }), [id, time])
  const place = `time of stamp ${id}`
  const form = useKeptForm(place, record)
  const [save] = useDataMutation({ entity: 'userPresenceTimeInfoItem', responseData: { id: null } })
  const { emit } = useEntityEventsContext()
  const reloadCard = () => emit({ type: 'upsert', entity: 'userPresenceTimeInfoItem' })
  const readDays = useReadDays()
  /** The stamp as last read. Undefined if it was deleted. */
  const newest = useRef<CardStamp & StampPlace>(undefined)
  const name = `${formatDateTime(day, 'dd.MM.yyyy')} ${label}: ${form.getValues('time')}`
  const editor: RecordEditor = useRecordEditor(
    form,
    isSender ? undefined : record,
    {
      // Stamps have no lock, so the newest version is read before each save.
      holder: async () => {
        const days = await readDays(person.id, DateTime.fromISO(day)).catch(() => undefined)
        if (!days) return undefined
        const found = days.flatMap(({ blocks }) => blocks.flat()).find((one) => one.id === id)
        newest.current = found && { ...found, ...placeOfStamp(found, days) }
        if (found) editor.follow({ id, time: timeOf(found) })
        if (!found || timeOf(found) !== time) reloadCard()
        return { locked: false }
      },
      confirm: async ({ changes }) => {
        if (newest.current && !isEqual(changes, {})) return 'send'
        if (!newest.current) tellGone({ name })
        return { discard: Object.keys(changes) }
      },
      send: async ({ values }) => {
        const found = newest.current!
        const moment = momentOfStamp(readTime(values.time), found.at, found)
        const objection = objectionTo(moment, found)
        if (objection)
          return { failed: { error: new Error(objection), errors: [{ property: 'time', message: objection }] } }
        const result = await save({ id, timestamp: moment.toISO() })
        if (result.saved && found.isFirst) tellOtherDay(moment, day)
        // The server may have stored the time without an answer.
        if (result.failed) reloadCard()
        return result
      },
    },
    { hasSaveButton: false, place: useInputKeeper<RecordEditor>(place) },
  )

  const retry = () => inTurn(editor.retry)
  useRetries(editor, retry)
  const onNews = useEffectEvent(() => void retry())
  // The time was stored without an answer, or a neighbouring stamp that was in the way has moved.
  const news = [time, Number(limits.before), Number(limits.after)].join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of the card
  useEffect(() => onNews(), [news])

  const saveTyped = () => inTurn(editor.saveTyped)
  const onLeft = useUnsentChanges({ place, name, sender: <StampSender {...edited} />, isSender })
  const onUnmount = useEffectEvent(() => void saveTyped().then(onLeft))
  useEffect(() => () => onUnmount(), [])
  useEntityEvents((event) => {
    if (event.type === 'delete' && event.entity === 'userPresenceTimeInfoItem' && event.ids.includes(id))
      form.setValue('time', editor.getState().stored.time)
  })
  return { form, editor, saveTyped }
}

function StampSender(edited: EditedStamp) {
  useStampEditor(edited, true)
  return null
}

/** Abroad, the typed time can be on another day of the office. The presence then moves to that day of the card. */
function tellOtherDay(at: DateTime, shown: string) {
  const day = officeDayOf(at)
  if (day.toISODate() !== shown)
    notify({ text: t('TIME_TRACKER.DIALOG.COUNTS_FOR', { day: formatDateTime(day, 'cccc, dd.MM.') }) })
}
