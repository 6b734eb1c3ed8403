import type { CSSProperties } from 'react'
import { useT } from '../../i18n/texts.ts'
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

/** Grey lines in place of a part of the page whose content or code is still loading. */
export function ComingPart() {
  const t = useT()
  return (
    <div role="progressbar" aria-label={t('COMMON.LOADING')} className={css.part}>
      <ComingLines count={8} />
    </div>
  )
}
