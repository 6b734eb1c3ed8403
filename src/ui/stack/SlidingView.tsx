import { type ReactNode, useLayoutEffect, useRef } from 'react'
import css from './NavigationOverlay.module.css'
import type { HistoryStack } from './StackProvider.tsx'

const MOTION = { duration: 250, easing: 'cubic-bezier(0, 1, 0, 1)' }
const SLIDE_IN = [{ transform: 'translateX(100%)' }, { transform: 'none' }]

interface Props {
  index: number
  direction: HistoryStack['direction']
  children: ReactNode
}

/**
 * A new view slides over the old one, which slides away again on the way back. The old one is only its last picture:
 * React has ended it, so that it has let go of its lock and its objections before the new view starts.
 */
export function SlidingView({ index, direction, children }: Props) {
  const view = useRef<HTMLDivElement>(null)
  const shown = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const [old, now] = [shown.current, view.current]
    shown.current = now
    if (!old || !now?.animate || old === now || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    old.inert = true
    if (direction === 'push') now.before(old)
    else now.after(old)
    const slide = direction === 'push' ? now.animate(SLIDE_IN, MOTION) : old.animate(SLIDE_IN.toReversed(), MOTION)
    const remove = () => old.remove()
    slide.finished.then(remove, remove)
    return remove
  }, [index, direction])
  return (
    <div className={css.views}>
      <div key={index} ref={view} className={css.view}>
        {children}
      </div>
    </div>
  )
}
