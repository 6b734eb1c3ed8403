import type { LucideProps } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import css from './Spinner.module.css'

/** A spinner in the colour of the text. */
export function Spinner() {
  const t = useT()
  return <span className={css.spinner} role="progressbar" aria-label={t('COMMON.LOADING')} />
}

/** Takes the place of a button's icon while its action is running. */
export const WorkingIcon = ({ size }: LucideProps) => (
  <span className={css.spinner} style={{ width: size, height: size }} aria-hidden />
)

/** A progress line at the top of the loading area; `className` sets its position. */
export function LoadingLine({ className = '', label }: { className?: string; label?: string }) {
  const t = useT()
  return <div className={`${css.line} ${className}`} role="progressbar" aria-label={label ?? t('COMMON.LOADING')} />
}
