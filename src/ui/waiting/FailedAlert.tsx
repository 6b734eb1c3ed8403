import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import css from './FailedAlert.module.css'

interface Props {
  onTryAgain: () => void
  /** What has failed, where that is not the loading of records. */
  text?: string
}

/** Says above a part of a page that its records could not be loaded: nobody must take them for none. */
export function FailedAlert({ onTryAgain, text }: Props) {
  const t = useT()
  useBackOnline(onTryAgain)
  return (
    <div role="alert" className={css.failed}>
      {text ?? t('COMMON.NOT_LOADED')}
      <BaseActionButton title={t('COMMON.TRY_AGAIN')} onClick={onTryAgain} />
    </div>
  )
}
