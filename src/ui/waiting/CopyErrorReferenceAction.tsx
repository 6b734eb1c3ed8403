import { Check, Copy } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { CloseButton } from '../buttons/CloseButton.tsx'
import { CopyToClipboard } from '../buttons/CopyToClipboard.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'

interface Props {
  /** What the report of this error is found by. */
  eventId: string
  debugInfoData: string
  onClose: () => void
}

/** Lets people hand an error's details to the support; stands in the message about it. */
export function CopyErrorReferenceAction({ eventId, debugInfoData, onClose }: Props) {
  const t = useT()
  return (
    <>
      <CopyToClipboard value={debugInfoData} timeout={5000}>
        {({ copy, copied }) => (
          // Who has copied it and turns away is done with the message.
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
