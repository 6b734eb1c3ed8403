import { useApolloClient } from '@apollo/client/react'
import { CircleCheck, RefreshCw } from 'lucide-react'
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import css from './PullToRefresh.module.css'

/** Pixels that the finger has to move down. */
const THRESHOLD = 200
/** Milliseconds for which the end of a refresh is shown. */
const SHOW_DONE = 500

/** Asks the server for everything on the page again when it is pulled down from its top. */
export function PullToRefresh({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const start = useRef<number>(undefined)
  const [pulled, setPulled] = useState(0)
  const [phase, setPhase] = useState<'idle' | 'refreshing' | 'done'>('idle')

  const refresh = async () => {
    setPhase('refreshing')
    // What fails is told where it fails, and must not leave the indicator turning.
    await client.resetStore().catch(() => {})
    setPhase('done')
    setTimeout(setPhase, SHOW_DONE, 'idle')
  }
  const end = () => {
    if (pulled >= THRESHOLD) void refresh()
    start.current = undefined
    setPulled(0)
  }
  return (
    <div
      className={css.page}
      onTouchStart={({ touches, target, currentTarget }) => {
        // What lies over the page reports here too, and is no part of it.
        const isFirst = touches.length === 1 && phase === 'idle' && currentTarget.contains(target as Element)
        start.current = isFirst && isAtTop(target as Element) ? touches[0]!.clientY : undefined
      }}
      onTouchMove={({ touches }: TouchEvent) => {
        if (start.current === undefined) return
        setPulled(Math.min(THRESHOLD, Math.max(0, touches[0]!.clientY - start.current)))
      }}
      onTouchEnd={end}
      onTouchCancel={end}
    >
      {children}
      {(pulled > 0 || phase !== 'idle') && (
        <div
          className={css.indicator}
          role="status"
          data-phase={phase}
          style={{ opacity: phase === 'idle' ? pulled / THRESHOLD : 1 }}
        >
          <RefreshCw size="3rem" />
          <CircleCheck size="3rem" />
        </div>
      )}
    </div>
  )
}

/** Nothing below the finger has been scrolled: else the pull is meant for that. */
function isAtTop(touched: Element) {
  for (let element: Element | null = touched; element; element = element.parentElement)
    if (element.scrollTop > 0) return false
  return true
}
