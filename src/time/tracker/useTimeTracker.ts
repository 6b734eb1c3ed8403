import { useApolloClient, useQuery } from '@apollo/client/react'
import { DateTime } from 'luxon'
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react'
import { type AnalyticsEvent, trackEvent } from '../../core/analytics.ts'
import { useDatabase } from '../../core/database.ts'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useAskAgain, useEntityChangedRefetch, useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { buildListQuery } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { t } from '../../i18n/texts.ts'
import { createListeners } from '../../lib/listeners.ts'
import { useMinute } from '../../lib/useToday.ts'
import { type PresenceRecord, presenceFields, readPresence, type TimeTrackerResult } from './presence.ts'

export type Stamp = 'start' | 'pause' | 'resume' | 'stop'

/** `time` is the field of the presence that contains the last stamp of this kind. */
const stamps: Record<Stamp, { type: string; event: AnalyticsEvent; time: keyof PresenceRecord }> = {
  start: { type: 'CHECK_IN', event: 'StartWorkTime', time: 'presentSinceDate' },
  pause: { type: 'PAUSE_BEGINN', event: 'PauseWorkTime', time: 'pauseSince' },
  resume: { type: 'PAUSE_ENDE', event: 'ResumeWorkTime', time: 'lastPauseFinished' },
  stop: { type: 'CHECK_OUT', event: 'StopWorkTime', time: 'closingTime' },
}

const presence = {
  untyped: true,
  entity: 'userPresence',
  operationName: 'GetUserPresence',
  data: presenceFields,
} as const

export interface TimeTracker {
  /** Null until the user's presence is loaded. */
  result: TimeTrackerResult | null
  /** Set if the presence could not be loaded. */
  tryAgain?: () => unknown
  /** True while a stamp is being sent, so that it is not sent twice. */
  isStamping: boolean
  /**
   * Resolves to whether the server has accepted the stamp; errors are shown to the user. `userCode` stamps for a
   * colleague.
   */
  stamp: (stamp: Stamp, at?: DateTime, userCode?: number) => Promise<boolean>
}

/** Shared by all buttons on the page, so that only one stamp is sent at a time. */
let isOnItsWay = false
const { subscribe, tell } = createListeners()
function setStamping(next: boolean) {
  isOnItsWay = next
  tell()
}

/** In ms. Stamps emit events; polling only catches events that were lost. */
const POLL = 300_000

/**
 * The signed-in user's working time, updated every minute. All callers share one record in the client's cache, which
 * the answer to a stamp replaces. `entryPoint` tells analytics where the user has stamped.
 */
export function useTimeTracker(entryPoint: string): TimeTracker {
  const client = useApolloClient()
  const userId = useUser()?.benutzerCode
  const { emit } = useEntityEventsContext()
  const { query, variables } = useMemo(
    () => buildListQuery({ ...presence, vars: { benutzerCodes: [userId] } }),
    [userId],
  )
  const { data, error, refetch } = useQuery<Answer>(query, {
    variables,
    skip: userId === undefined,
    // Only the first component sends a request; the others read the cache.
    fetchPolicy: 'cache-first',
    pollInterval: POLL,
    context: { background: true },
  })
  useEntityChangedRefetch({ entity: 'userPresenceTimeInfoItem', refetch })
  useAskAgain({ error, refetch })

  const [send] = useDataMutation({
    untyped: true,
    entity: 'setUserPresenceResult',
    responseData: { ok: null, message: null, userPresence: presenceFields },
    wrapInput: false,
  })
  const read = useReadRecords()
  const isStamping = useSyncExternalStore(subscribe, () => isOnItsWay)
  const stamp = useCallback(
    async (stamp: Stamp, at: DateTime = DateTime.now(), userCode?: number) => {
      const { type, event, time } = stamps[stamp]
      const find = async () => {
        const vars = { benutzerCodes: [userCode ?? userId] }
        const [userPresence] = await read({ ...presence, vars, background: true })
        // The server can round the time.
        const isStored = Math.abs(Date.parse(userPresence?.[time]) - at.toMillis()) < 1000
        return isStored ? { ok: true, message: null, userPresence } : undefined
      }
      trackEvent(event, { entryPoint })
      setStamping(true)
      const input = { timestampType: type, timestampDate: at.toUTC().toISO(), userCode }
      const { saved } = await send(input, { find }).finally(() => setStamping(false))
      const { ok, message, userPresence } = saved ?? {}
      if (userPresence?.userId === userId)
        client.writeQuery<Answer>({ query, variables, data: { getUserPresence: [userPresence] } })
      // Also after a failure: the server may have stored this stamp or an earlier one without an answer.
      emit({ type: 'upsert', entity: 'userPresenceTimeInfoItem' })
      if (saved && !ok) notify({ text: message || t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' })
      return !!ok
    },
    [client, emit, entryPoint, query, read, send, userId, variables],
  )

  const minute = useMinute()
  const result = useMemo(
    () => (data ? readPresence(data.getUserPresence?.[0], DateTime.fromMillis(minute)) : null),
    [data, minute],
  )
  useStateForOthers(result?.state)
  return { result, tryAgain: error && !data ? refetch : undefined, isStamping, stamp }
}

interface Answer {
  getUserPresence: PresenceRecord[] | null
}

/** Stores in the local database whether the user is at work. Other programs on the device read it there. */
function useStateForOthers(state: TimeTrackerResult['state'] | undefined) {
  const db = useDatabase()
  useEffect(() => {
    const timeTrackerOn = state ?? false
    void db.modifyLocal('usermeta', (document) =>
      document?.user && document.timeTrackerOn !== timeTrackerOn ? { ...document, timeTrackerOn } : undefined,
    )
  }, [db, state])
}
