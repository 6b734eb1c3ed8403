import { useT } from '../../i18n/texts.ts'
import css from './NothingFound.module.css'

/** Tells the user that their search has no results. */
export function NothingFound() {
  const t = useT()
  return (
    <p className={css.nothing} role="status">
      {t('PICKER.NO_RESULTS_FOUND')}
    </p>
  )
}
