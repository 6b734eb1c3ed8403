import { Activity, type ReactNode, startTransition, useEffect, useReducer } from 'react'

interface Props {
  /** False shows the content immediately. */
  when?: boolean
  children: ReactNode
}

/** For collapsed content and the lower part of a long tab. It is shown after the rest, so that the rest appears sooner. */
export function OutOfSight({ when = true, children }: Props) {
  const [isShown, show] = useReducer(() => true, !when)
  useEffect(() => startTransition(show), [])
  return <Activity mode={isShown ? 'visible' : 'hidden'}>{children}</Activity>
}
