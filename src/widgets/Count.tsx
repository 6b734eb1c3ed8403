import { TriangleAlert } from 'lucide-react'
import { useT } from '../i18n/texts.ts'
import { ComingValue } from '../ui/waiting/Coming.tsx'
import css from './Count.module.css'

interface Props {
  of: number
  /** The number is not known yet. */
  pending?: boolean
  /** The number could not be loaded. */
  failed?: boolean
}

/** The number of records after a title. It is hidden if it is 0, but a failed request is shown. */
export function Count({ of: count, pending, failed }: Props) {
  const t = useT()
  // The number of an earlier choice stays until the answer arrives.
  if (pending && !failed) return <ComingValue width="1.25rem" />
  if (count > 0 && !pending) return <span className={css.count}>{count}</span>
  if (!failed) return null
  return (
    <span className={css.count} role="img" aria-label={t('LISTS_PAGES.FAILED')} title={t('LISTS_PAGES.FAILED')}>
      <TriangleAlert size={16} aria-hidden />
    </span>
  )
}
