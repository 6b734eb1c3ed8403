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
 * Slides a new view over the old one, and back again. During the animation, the old view is only its last DOM: React
 * has already unmounted it, so that it has released its lock and its objection before the new view mounts.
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
