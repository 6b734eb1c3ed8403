import { useApolloClient } from '@apollo/client/react'
import { CircleCheck, RefreshCw } from 'lucide-react'
import { type ReactNode, type TouchEvent, useRef, useState } from 'react'
import css from './PullToRefresh.module.css'

/** The distance that the finger has to move down, in pixels. */
const THRESHOLD = 200
/** How long the end of a refresh is shown, in ms. */
const SHOW_DONE = 500

/** Reloads all data when the user pulls the page down. */
export function PullToRefresh({ children }: { children: ReactNode }) {
  const client = useApolloClient()
  const start = useRef<number>(undefined)
  const [pulled, setPulled] = useState(0)
  const [phase, setPhase] = useState<'idle' | 'refreshing' | 'done'>('idle')

  const refresh = async () => {
    setPhase('refreshing')
    // Failed requests show their own messages. The indicator must stop anyway.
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
        // React also bubbles events of layers over the page to this element.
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

/** Whether no element under the finger is scrolled. Otherwise the gesture scrolls that element. */
function isAtTop(touched: Element) {
  for (let element: Element | null = touched; element; element = element.parentElement)
    if (element.scrollTop > 0) return false
  return true
}
