import { CircleAlert, Inbox, Paperclip, Pencil, Reply } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import type { CellProps } from '../../tables/schema.ts'
import { SendingAnimation } from '../../ui/SendingAnimation.tsx'
import { Tooltip } from '../../ui/Tooltip.tsx'
import css from './mailCells.module.css'

/** How far a mail has come on its way out; nothing where it has arrived. */
export function EmailStatusCell({ row }: CellProps) {
  const t = useT()
  const { saveSendMailJob: job, kind } = row.original
  const state = job?.errorMessages?.length ? 'error' : job ? 'sending' : kind?.startsWith('ENTWURF') ? 'draft' : null
  if (!state) return null
  return (
    <Tooltip title={t(`EMAIL.STATUSES.${state}`)}>
      <span className={css.icon} role="img" aria-label={t(`EMAIL.STATUSES.${state}`)}>
        {state === 'error' && <CircleAlert size={18} color="var(--error)" />}
        {state === 'sending' && <SendingAnimation width={28} />}
        {state === 'draft' && <Pencil size={16} />}
      </span>
    </Tooltip>
  )
}

/** A clip that says how many files there are; receipts keep theirs under another name. */
export function AttachmentCell({ row }: CellProps) {
  const count = row.original.attachmentList?.length || row.original.file?.length || 0
  if (!count) return null
  return (
    <Tooltip title={String(count)}>
      <span className={css.icon} role="img" aria-label={String(count)}>
        <Paperclip size={16} />
      </span>
    </Tooltip>
  )
}

const kinds = {
  EINGEHEND: { text: 'INBOUND_TEXT', Icon: Inbox },
  AUSGEHEND: { text: 'OUTBOUND_TEXT', Icon: undefined },
  ENTWURF: { text: 'DRAFT_TEXT', Icon: Reply },
} as const

export function EmailKindCell({ value }: CellProps<string>) {
  const t = useT()
  const kind = kinds[value?.replace('_HTML', '') as keyof typeof kinds]
  if (!kind) return null
  const { text, Icon } = kind
  return (
    <span className={css.kind}>
      {Icon && <Icon size={16} aria-hidden />}
      {t(`FIELDS.values.kind.${text}`)}
    </span>
  )
}
