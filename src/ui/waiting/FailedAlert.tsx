import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import css from './FailedAlert.module.css'

interface Props {
  onTryAgain: () => void
  /** The message; by default that records could not be loaded. */
  text?: string
}

/** Shown above a part of a page whose records could not be loaded, so that it does not look empty. */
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
