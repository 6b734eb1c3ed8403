import {
  createContext,
  type ReactNode,
  use,
  useCallback,
  useLayoutEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { createListeners } from '../../lib/listeners.ts'
import { useLatest } from '../../lib/useLatest.ts'

type TryAgain = () => unknown

interface Failure {
  tryAgain: TryAgain
  /** The part has no room for a message. */
  isMute: boolean
}

interface Group {
  report: (failure: Failure) => () => void
  tryAgain: TryAgain
  /** The group shows one message for all its parts. */
  isTelling: boolean
  /** A group around this one shows the message. */
  isTold: boolean
}

const GroupContext = createContext<Group | null>(null)

/**
 * A page or card whose parts load separately. If several of them fail, or one without room for a message,
 * `SharedFailure` says so once, with one button that repeats all failed requests. The parts then show no message of
 * their own.
 */
export function FailureGroup({ children }: { children: ReactNode }) {
  const [{ subscribe, all, report }] = useState(createFailures)
  const failures = useSyncExternalStore(subscribe, all)
  const tryAgain = useCallback(() => Promise.allSettled(all().map((failure) => failure.tryAgain())), [all])
  const isTold = useFailure(failures.length ? tryAgain : undefined)
  const isTelling = !isTold && (failures.length > 1 || failures.some(({ isMute }) => isMute))
  const group = useMemo(() => ({ report, tryAgain, isTelling, isTold }), [report, tryAgain, isTelling, isTold])
  return <GroupContext value={group}>{children}</GroupContext>
}

/**
 * Reports a failure to the group around a part; `tryAgain` is undefined while there is none. Returns whether the message
 * is shown elsewhere.
 */
export function useFailure(tryAgain: TryAgain | undefined, isMute = false) {
  const { report, isTelling = false, isTold = false } = use(GroupContext) ?? {}
  const latest = useLatest(tryAgain)
  const hasFailed = !!tryAgain
  // Before the browser paints, so that no part shows a message that the group takes over.
  useLayoutEffect(
    () => (hasFailed ? report?.({ tryAgain: () => latest.current?.(), isMute }) : undefined),
    [hasFailed, isMute, report, latest],
  )
  return hasFailed && (isTelling || isTold)
}

/** The retry of a group that shows the message for its parts. */
export function useSharedFailure() {
  const group = use(GroupContext)
  return group?.isTelling ? group.tryAgain : undefined
}

function createFailures() {
  let failures: readonly Failure[] = []
  const { subscribe, tell } = createListeners()
  const change = (next: readonly Failure[]) => {
    failures = next
    tell()
  }
  return {
    all: () => failures,
    subscribe,
    report: (failure: Failure) => {
      change([...failures, failure])
      return () => change(failures.filter((one) => one !== failure))
    },
  }
}
