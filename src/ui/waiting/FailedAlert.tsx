import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import css from './FailedAlert.module.css'
import { useFailure, useSharedFailure } from './failures.tsx'
import { Spinner } from './Spinner.tsx'

interface Props {
  /** Without it, a retry would not help. */
  onTryAgain?: () => unknown
  /** The message; by default that records could not be loaded. */
  text?: string
}

/**
 * Replaces a part of a page whose records could not be loaded, so that it does not look empty. Hidden if the page shows
 * one message for all its parts.
 */
export function FailedAlert(props: Props) {
  return !useFailure(props.onTryAgain) && <Alert {...props} />
}

/** The one message of a `FailureGroup`. */
export function SharedFailure() {
  const t = useT()
  const tryAgain = useSharedFailure()
  return tryAgain && <Alert onTryAgain={tryAgain} text={t('COMMON.SOME_NOT_LOADED')} />
}

function Alert({ onTryAgain, text }: Props) {
  const t = useT()
  const [isTrying, setTrying] = useState(false)
  useBackOnline(onTryAgain)
  const tryAgain = async () => {
    setTrying(true)
    await Promise.allSettled([onTryAgain?.()])
    setTrying(false)
  }
  return (
    <div role="alert" className={css.failed}>
      {text ?? t('COMMON.NOT_LOADED')}
      {onTryAgain && (
        <BaseActionButton
          icon={isTrying && <Spinner />}
          title={t('COMMON.TRY_AGAIN')}
          onClick={() => isTrying || void tryAgain()}
        />
      )}
    </div>
  )
}

/** A dash in place of a value that could not be loaded. The card or page around it shows the message. */
export function NotLoaded({ onTryAgain }: Pick<Props, 'onTryAgain'>) {
  useFailure(onTryAgain, true)
  const name = useT()('COMMON.NOT_LOADED_VALUE')
  return (
    <span role="img" aria-label={name} title={name}>
      –
    </span>
  )
}
