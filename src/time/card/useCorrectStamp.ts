import { DateTime } from 'luxon'
import { isPassing, isUnauthorizedError } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useDataMutation } from '../../data/save.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import { type Base, contestedFields, learn } from '../../masks/saving/versions.ts'
import type { Person } from '../project/projectTimeFields.ts'
import { useReadDays } from './timeCard.ts'

/** A typed time that is not stored yet. It stays when the user selects another day. */
export interface UnsavedTime {
  text: string
  /** The times that the user has seen or sent. Another one is somebody else's correction. */
  known: Base['known']
  /** The text that is being sent. */
  sending?: string
  /** The text that could not be stored. It is sent again when the user next leaves the field. */
  refused?: string
  /** The refused text is also sent again without the user: the server did not answer, or a stamp was in the way. */
  isSentLater?: boolean
  /** Somebody else's correction that the message below the field shows. */
  theirs?: string
}

/** Adds a time that the user has seen or sent. */
export const learnTime = (time: string, known: Base['known'] = { time: [] }) => learn({ stored: {}, known }, { time })
/** Whether the stored time is a correction that the user has not seen. */
export const isContested = (stored: string, known: Base['known']) =>
  contestedFields({ stored: { time: stored }, known }, { time: undefined }).length > 0

/** Why a time was not stored. `theirs` is somebody else's correction, which it would have replaced unseen. */
export type Answer = 'stored' | Pick<UnsavedTime, 'isSentLater' | 'theirs'>

/** Returns what is still unsaved after a time was sent. The user may have typed another one in the meantime. */
export function afterAnswer(answer: Answer, sent: UnsavedTime, now?: UnsavedTime): UnsavedTime | undefined {
  if (answer === 'stored') return now?.text === sent.text ? undefined : now
  return { text: now?.text ?? sent.text, known: sent.known, refused: sent.text, ...answer }
}

/** Changes are sent one after another, so that a slow one cannot overwrite a later one. */
export const inTurn = serialQueue()

/** Longer than a change waits for its turn while the server is fast, in ms. */
const LATE = 1000

/** Returns a function that corrects the time of a stamp. `since`: when the user has last seen the stored time. */
export function useCorrectStamp(person: Person, day: string) {
  const [save] = useDataMutation({ entity: 'userPresenceTimeInfoItem', responseData: { id: null } })
  const { emit } = useEntityEventsContext()
  const readDays = useReadDays()
  /** After a failure: the server may have stored the change without an answer, or the stamp may be gone. */
  const reload = () => emit({ type: 'upsert', entity: 'userPresenceTimeInfoItem' })
  return async (id: number, at: DateTime, known: Base['known'], since: number): Promise<Answer> => {
    // Somebody else may have corrected the stamp while the change was waiting.
    if (Date.now() - since > LATE) {
      const days = await readDays(person.id, DateTime.fromISO(day)).catch(() => undefined)
      if (!days) return { isSentLater: true }
      const stored = days
        .flatMap(({ blocks }) => blocks.flat())
        .find((stamp) => stamp.id === id)
        ?.at.toFormat('HH:mm')
      if (!stored || isContested(stored, known)) {
        reload()
        return { theirs: stored }
      }
    }
    const { saved, failed } = await save({ id, timestamp: at.toISO() })
    if (saved) return 'stored'
    reload()
    // After the end of a session, the time is sent again when the user has signed in.
    return { isSentLater: isPassing(failed.error) || isUnauthorizedError(failed.error) }
  }
}
