import type { ComponentProps, CSSProperties } from 'react'
import css from '../look/animations.module.css'

/** Three dots that pulse one after another while something is being sent. */
export function SendingAnimation(svg: ComponentProps<'svg'>) {
  return (
    <svg viewBox="0 0 849 228" aria-hidden data-loop {...svg} className={`${css.moving} ${svg.className ?? ''}`}>
      {[0, 1, 2].map((place) => (
        <circle
          key={place}
          className={css.dot}
          style={{ '--place': place } as CSSProperties}
          cx={114 + place * 310.5}
          cy="114"
          r="100"
          fill="var(--rule)"
        />
      ))}
    </svg>
  )
}
