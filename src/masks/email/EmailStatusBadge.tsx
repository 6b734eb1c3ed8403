import { CircleAlert, Pencil } from 'lucide-react'
import type { MouseEvent } from 'react'
import type { EMailKind } from '../../data/enums.ts'
import { MarkedText } from '../../i18n/MarkedText.tsx'
import { useT } from '../../i18n/texts.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { SendingAnimation } from '../../ui/waiting/SendingAnimation.tsx'
import css from './EmailStatusBadge.module.css'

export interface EmailState {
  kind?: EMailKind | null
  /** The server removes it after sending the mail successfully. */
  saveSendMailJob?: { errorMessages?: readonly string[] | null; jobState?: string } | null
}

export const isDraft = ({ kind }: EmailState) => kind === 'ENTWURF' || kind === 'ENTWURF_HTML'

/** The mail is being sent and cannot be changed any more. */
export const isOnItsWay = ({ saveSendMailJob }: EmailState) => saveSendMailJob?.jobState === 'UNSTARTED'

/** The progress of an outgoing mail; undefined once it is sent. */
const emailStatus = (mail: EmailState) =>
  mail.saveSendMailJob?.errorMessages?.length
    ? 'error'
    : mail.saveSendMailJob
      ? 'sending'
      : isDraft(mail)
        ? 'draft'
        : undefined

const marks = {
  error: <CircleAlert size={18} color="var(--error)" aria-hidden />,
  sending: <SendingAnimation width={28} />,
  draft: <Pencil size={16} aria-hidden />,
}

interface Props extends EmailState {
  options?: {
    iconOnly?: boolean
    /** Sends a failed mail again. */
    errorAction?: (event: MouseEvent) => void
    /** Temporarily disables the action. */
    disabled?: boolean
  }
}

export function EmailStatusBadge({ options: { iconOnly, errorAction, disabled } = {}, ...mail }: Props) {
  const t = useT()
  const status = emailStatus(mail)
  if (!status) return null
  if (iconOnly)
    return (
      <Tooltip title={t(`EMAIL.STATUSES.${status}`)}>
        <span className={css.icon} role="img" aria-label={t(`EMAIL.STATUSES.${status}`)}>
          {marks[status]}
        </span>
      </Tooltip>
    )
  return (
    <div className={css.strip} role="status">
      {marks[status]}
      <span>
        <MarkedText
          text={`EMAIL.STATUSES_MESSAGE.${status}`}
          tags={{
            action: (label) =>
              errorAction && (
                <button type="button" disabled={disabled} onClick={errorAction}>
                  {label}
                </button>
              ),
          }}
        />
        {mail.saveSendMailJob?.errorMessages?.map((message) => (
          <span key={message} className={css.reason}>
            {message}
          </span>
        ))}
      </span>
    </div>
  )
}
