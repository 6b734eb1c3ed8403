import { type ComponentProps, useId } from 'react'
import css from '../look/animations.module.css'

/** A sad face that shakes its head once. Shown when access is refused. */
export function SadFaceAnimation(svg: ComponentProps<'svg'>) {
  const shade = useId()
  return (
    <svg viewBox="0 0 500 500" aria-hidden {...svg} className={`${css.moving} ${svg.className ?? ''}`}>
      <radialGradient id={shade} cx="50%" cy="40%">
        <stop offset="60%" stopColor="#fff" />
        <stop offset="100%" stopColor="#e3ebf3" />
      </radialGradient>
      <g className={css.face}>
        <circle cx="250" cy="250" r="220" fill={`url(#${shade})`} />
        <g className={css.features} fill="none" stroke="var(--brand01)" strokeWidth="18" strokeLinecap="round">
          <path d="M130 175q32-28 66-22M370 175q-32-28-66-22" />
          <path d="M172 235v24M328 235v24" strokeWidth="36" />
          <path className={css.mouth} pathLength="1" d="M170 370q80-75 160 0" />
        </g>
      </g>
    </svg>
  )
}
