import { useT } from '../i18n/texts.ts'
import { useBackOnline } from '../lib/useBackOnline.ts'
import { BaseActionButton } from './BaseActionButton.tsx'
import css from './FailedAlert.module.css'

/** Says above a part of a page that its records could not be loaded: nobody must take them for none. */
export function FailedAlert({ onTryAgain }: { onTryAgain: () => void }) {
  const t = useT()
  useBackOnline(onTryAgain)
  return (
    <div role="alert" className={css.failed}>
      {t('COMMON.NOT_LOADED')}
      <BaseActionButton title={t('COMMON.TRY_AGAIN')} onClick={onTryAgain} />
    </div>
  )
}
