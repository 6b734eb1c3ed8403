import { Check } from 'lucide-react'
import { useT } from '../i18n/texts.ts'
import css from './grid/cells.module.css'

/** The check mark that a cell shows for "yes". */
export function CheckMark() {
  const t = useT()
  return (
    <span className={css.check}>
      <Check size={16} role="img" aria-label={t('COMMON.YES')} />
    </span>
  )
}
