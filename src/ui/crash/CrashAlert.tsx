import { Copy } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import button from '../buttons/button.module.css'
import { CopyToClipboard } from '../buttons/CopyToClipboard.tsx'
import { FailureScreen } from './FailureScreen.tsx'
import { useErrorReference } from './useErrorReference.ts'

/** Replaces a screen that has crashed, and shows the number of the error report. */
export function CrashAlert({ error, onClose }: { error: unknown; onClose?: () => void }) {
  const t = useT()
  const reference = useErrorReference(error)
  return (
    <FailureScreen title={t('APP_CRASH_ALERT')}>
      {reference && (
        <p>
          <code>{reference.id}</code>
          <CopyToClipboard value={reference.details} timeout={5000}>
            {({ copy, copied }) => (
              <BaseActionButton
                icon={<Copy size={16} />}
                title={t('ERROR.COPYREF.BUTTON')}
                disabled={copied}
                onClick={copy}
              />
            )}
          </CopyToClipboard>
        </p>
      )}
      {onClose && (
        <button type="button" className={button.text} onClick={onClose}>
          {t('ALERTS.CLOSE')}
        </button>
      )}
    </FailureScreen>
  )
}
