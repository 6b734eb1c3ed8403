import { useT } from '../i18n/texts.ts'
import css from './CenteredLoader.module.css'

/** Fills its place until the content has arrived. */
export function CenteredLoader() {
  const t = useT()
  return (
    <div className={css.place}>
      <div className={css.ring} role="progressbar" aria-label={t('COMMON.LOADING')} />
    </div>
  )
}
