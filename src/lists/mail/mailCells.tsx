import { Inbox, Paperclip, Reply } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { type EmailState, EmailStatusBadge } from '../../masks/email/EmailStatusBadge.tsx'
import type { CellProps } from '../../tables/columns.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import css from './mailCells.module.css'

export const EmailStatusCell = ({ row }: CellProps) => (
  <EmailStatusBadge {...(row.original as EmailState)} options={{ iconOnly: true }} />
)

/** A paper clip with the number of files. Travel receipts store their files in another field. */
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

/** For cards, without the icon. */
export function EmailDirectionCell({ value }: CellProps<string>) {
  const t = useT()
  const kind = kinds[value?.replace('_HTML', '') as keyof typeof kinds]
  return kind && t(`FIELDS.values.kind.${kind.text}`)
}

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
