import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { useIsSessionEnded } from '../../core/user.tsx'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import type { RecordEditor } from './recordEditor.ts'

/** The delay before unanswered changes are sent again, in ms. */
const RETRY = 10_000

/**
 * Calls `retry` when the server may accept refused changes: the network is back, the user has signed in again, or the
 * server did not answer a while ago. Returns whether the changes wait for an answer.
 */
export function useRetries({ subscribe, isUnanswered }: RecordEditor, retry: () => unknown) {
  useBackOnline(retry)
  const goOn = useEffectEvent(() => void retry())
  const isEnded = useIsSessionEnded()
  useEffect(() => (isEnded ? () => goOn() : undefined), [isEnded])
  // Errors such as 502 and 503 pass: the server restarts.
  const isWaiting = useSyncExternalStore(subscribe, isUnanswered)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setInterval(() => goOn(), RETRY)
    return () => clearInterval(timer)
  }, [isWaiting])
  return isWaiting
}
