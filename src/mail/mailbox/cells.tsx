import { Check, ChevronDown, MailCheck, Undo2, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { CellProps } from '../../tables/schema.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ContactLabel, ProjectLabel } from './labels.tsx'
import css from './mailbox.module.css'
import { isAssigned, type MailboxContent } from './mailboxContent.ts'
import { useMailboxContentManagerContext } from './manager.tsx'
import { ContactChoice, ProjectChoice } from './suggestionPickers.tsx'

const mailOf = ({ row }: CellProps) => row.original as MailboxContent

/** The status of a mail, or a button that files it. */
export function MailboxContentStatus(cell: CellProps) {
  const t = useT()
  const { canAssign, assign } = useMailboxContentManagerContext()
  const mail = mailOf(cell)
  return (
    <span className={css.status}>
      {canAssign([mail]) ? (
        <button type="button" className={css.assign} onClick={() => void assign([mail])}>
          <MailCheck size={18} aria-hidden />
          {t('LIST.MAILBOXCONTENT.ACTION.ASSIGN')}
        </button>
      ) : (
        <span className={css.state}>
          {isAssigned(mail) ? <Check size={18} color="var(--success)" aria-hidden /> : <i className={css.noIcon} />}
          {isAssigned(mail) && t('MAIL_ASSIGN_STATUS.ALREADY_ASSIGNED')}
          {mail.assignStatus === 'ITEM_IGNORED' && t('MAIL_ASSIGN_STATUS.ITEM_IGNORED')}
          {mail.assignStatus === 'NOT_YET_ASSIGNED' && t('MAIL_ASSIGN_STATUS.NOT_YET_ASSIGNED')}
        </span>
      )}
      <MailboxContentStatusChangeButton {...cell} />
    </span>
  )
}

/** The same as an icon, for cards. */
export function MailboxContentAssignButton(cell: CellProps) {
  const t = useT()
  const { canAssign, assign } = useMailboxContentManagerContext()
  const mail = mailOf(cell)
  if (canAssign([mail]))
    return (
      <IconButtonWithTooltip
        size="large"
        icon={<MailCheck size={24} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.ASSIGN')}
        onClick={() => void assign([mail])}
      />
    )
  const title = t('MAIL_ASSIGN_STATUS.ALREADY_ASSIGNED')
  return isAssigned(mail) ? <Check size={24} color="var(--success)" role="img" aria-label={title} /> : null
}

/** Ignores a mail that does not need to be filed, or undoes that. */
export function MailboxContentStatusChangeButton(cell: CellProps) {
  const t = useT()
  const { canIgnore, ignore, canReset, reset } = useMailboxContentManagerContext()
  const mail = mailOf(cell)
  const button = { quiet: true, className: css.change } as const
  if (canIgnore([mail]))
    return (
      <IconButtonWithTooltip
        {...button}
        icon={<X size={18} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.IGNORE')}
        onClick={() => void ignore([mail])}
      />
    )
  if (canReset([mail]))
    return (
      <IconButtonWithTooltip
        {...button}
        icon={<Undo2 size={18} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.UNDO')}
        onClick={() => void reset([mail])}
      />
    )
  return null
}

/** The contact or company that the mail is or will be filed under. */
export function MailboxContentContact(cell: CellProps) {
  const t = useT()
  const mail = mailOf(cell)
  if (mail.assignStatus !== 'NOT_YET_ASSIGNED')
    return <ContactLabel contact={mail.convertedMail?.businessPartner?.data} />
  return <ContactChoice mail={mail}>{pickButton(t('COMMON.CONTACT'))}</ContactChoice>
}

export function MailboxContentProject(cell: CellProps) {
  const t = useT()
  const mail = mailOf(cell)
  if (mail.assignStatus !== 'NOT_YET_ASSIGNED') return <ProjectLabel project={mail.convertedMail?.project} />
  return <ProjectChoice mail={mail}>{pickButton(t('COMMON.PROJECT'))}</ProjectChoice>
}

const pickButton = (label: string) => (shown: ReactNode) => (
  <button type="button" className={css.pick} aria-label={shown ? undefined : label}>
    {shown}
    <ChevronDown size={14} aria-hidden />
  </button>
)

/** The subject. It is bold if the mail is unread. */
