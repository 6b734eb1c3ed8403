import type { CSSProperties } from 'react'
import css from './Coming.module.css'

/** A grey bar in place of a value that is still loading. An empty place would mean that there is none. */
export const ComingValue = ({ width }: { width?: string }) => (
  <i className={css.value} style={{ '--width': width } as CSSProperties} />
)

/** Grey lines in place of records that are still loading. */
export const ComingLines = ({ count = 3 }: { count?: number }) => (
  <div className={css.lines} aria-hidden>
    {Array.from({ length: count }, (_, line) => (
      <i key={line} />
    ))}
  </div>
)
