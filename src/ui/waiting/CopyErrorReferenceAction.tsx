import { Check, Copy } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { CloseButton } from '../buttons/CloseButton.tsx'
import { CopyToClipboard } from '../buttons/CopyToClipboard.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'

interface Props {
  /** The id of the error report. */
  eventId: string
  debugInfoData: string
  onClose: () => void
}

/** A button in an error message that copies the details for support. */
export function CopyErrorReferenceAction({ eventId, debugInfoData, onClose }: Props) {
  const t = useT()
  return (
    <>
      <CopyToClipboard value={debugInfoData} timeout={5000}>
        {({ copy, copied }) => (
          // The message closes after the user has copied the details and moves the pointer away.
          <span onPointerLeave={() => copied && setTimeout(onClose, 2500)}>
            <Tooltip title={t('ERROR.COPYREF.BUTTON')}>
              <BaseActionButton
                title={`(${eventId})`}
                aria-label={`${t('ERROR.COPYREF.BUTTON')} (${eventId})`}
                disabled={copied}
                onClick={copy}
              >
                {copied ? <Check size={16} aria-hidden /> : <Copy size={16} aria-hidden />}
              </BaseActionButton>
            </Tooltip>
          </span>
        )}
      </CopyToClipboard>
      <CloseButton quiet={false} hideTooltip onClick={onClose} />
    </>
  )
}
