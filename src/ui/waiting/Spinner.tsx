import { useT } from '../../i18n/texts.ts'
import css from './Spinner.module.css'

/** Turns in the colour of the text while something is on its way. */
export function Spinner() {
  const t = useT()
  return <span className={css.spinner} role="progressbar" aria-label={t('COMMON.LOADING')} />
}

/** Runs along the top of what is being loaded; `className` says where that is. */
export function LoadingLine({ className = '', label }: { className?: string; label?: string }) {
  const t = useT()
  return <div className={`${css.line} ${className}`} role="progressbar" aria-label={label ?? t('COMMON.LOADING')} />
}
