/*
 * Cells for the list of mails, which show how a mail is filed and let the user change that. Apart
 * from the date, they work on the whole mail of the row and not on the value of their column. What
 * may be done with a mail, what is running and what has been chosen comes from the shared manager
 * context, so the cells keep no state of their own. Mails that are not yet assigned get pickers,
 * all others show what their converted mail contains.
 */
import { Check, ChevronDown, MailCheck, MailX, Undo2, X } from 'lucide-react'
import { type ReactNode, useMemo } from 'react'
import { formatShortDate } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { plainText } from '../../lib/plainText.ts'
import type { CellProps } from '../../tables/columns.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { WorkingIcon } from '../../ui/waiting/Spinner.tsx'
import { ContactLabel, contactLabelText, ProjectLabel } from './labels.tsx'
import css from './mailbox.module.css'
import { isAssigned, type MailboxContent } from './mailboxContent.ts'
import { useMailboxContentManagerContext } from './manager.tsx'
import { ContactChoice, ProjectChoice } from './suggestionPickers.tsx'

/**
 * The cast is not checked, so these cells fit only lists whose rows are MailboxContent.
 */
const mailOf = ({ row }: CellProps) => row.original as MailboxContent
const filedContactOf = ({ convertedMail }: MailboxContent) => convertedMail?.businessPartner?.data

/** The status of a mail as an icon, or the button that files it. */
export function MailboxContentStatus(cell: CellProps) {
  const t = useT()
  const { canAssign, assign, actionOn } = useMailboxContentManagerContext()
  const mail = mailOf(cell)
  // Any running action on this mail disables the button, but only 'assign' turns its icon into the
  // spinner.
  const running = actionOn([mail])
  const Assign = running === 'assign' ? WorkingIcon : MailCheck
  if (canAssign([mail]))
    return (
      <IconButtonWithTooltip
        className={css.assign}
        icon={<Assign size={20} strokeWidth={1.75} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.ASSIGN')}
        of={mail.title}
        disabled={!!running}
        onClick={() => void assign([mail])}
      />
    )
  // Reached only if the mail cannot be assigned at the moment. An open mail has no status worth an
  // icon, and without this line it would be shown as ignored below.
  if (mail.assignStatus === 'NOT_YET_ASSIGNED') return null
  const [Icon, colour, title] = isAssigned(mail)
    ? ([Check, 'var(--success)', t('MAIL_ASSIGN_STATUS.ALREADY_ASSIGNED')] as const)
    : ([MailX, 'var(--ink-faint)', t('MAIL_ASSIGN_STATUS.ITEM_IGNORED')] as const)
  return (
    <Tooltip title={title}>
      <span className={css.state}>
        <Icon size={20} strokeWidth={1.75} color={colour} role="img" aria-label={title} />
      </span>
    </Tooltip>
  )
}

/** Ignores a mail that does not need to be filed, or undoes that. */
export function MailboxContentStatusChangeButton(cell: CellProps) {
  const t = useT()
  const { canIgnore, ignore, canReset, reset, actionOn } = useMailboxContentManagerContext()
  const mail = mailOf(cell)
  const running = actionOn([mail])
  // Shared by both buttons, so neither can be clicked while any action on the mail is running.
  const button = { quiet: true, of: mail.title, className: css.change, disabled: !!running } as const
  const Ignore = running === 'ignore' ? WorkingIcon : X
  // The manager's function is called reset, but the running action is reported as 'undo'.
  const Undo = running === 'undo' ? WorkingIcon : Undo2
  if (canIgnore([mail]))
    return (
      <IconButtonWithTooltip
        {...button}
        icon={<Ignore size={18} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.IGNORE')}
        onClick={() => void ignore([mail])}
      />
    )
  if (canReset([mail]))
    return (
      <IconButtonWithTooltip
        {...button}
        icon={<Undo size={18} />}
        tooltip={t('LIST.MAILBOXCONTENT.ACTION.UNDO')}
        onClick={() => void reset([mail])}
      />
    )
  return null
}

/** Shows on cards who the mail is or will be filed under, or otherwise its text. */
export function MailboxContentText(cell: CellProps) {
  const mail = mailOf(cell)
  const { choiceOf } = useMailboxContentManagerContext()
  // The contact of a filed mail takes precedence over a choice that is still stored for it.
  const contact = contactLabelText(filedContactOf(mail) ?? choiceOf(mail).contact)
  // Converting the body is skipped if there is a contact, as in "→ Muster GmbH". The condition is
  // inside useMemo because the hook itself must run on every render.
  const text = useMemo(() => !contact && plainText(mail.body ?? ''), [contact, mail.body])
  return text || `→ ${contact}`
}

/** Shows on cards the day of a mail, or the time if it is from today. */
export const MailboxContentDate = ({ value }: CellProps) => formatShortDate(value, true)

/** The contact or company that the mail is or will be filed under. */
export function MailboxContentContact(cell: CellProps) {
  const t = useT()
  const mail = mailOf(cell)
  if (mail.assignStatus !== 'NOT_YET_ASSIGNED') return <ContactLabel contact={filedContactOf(mail)} />
  return <ContactChoice mail={mail}>{pickButton(t('COMMON.CONTACT'))}</ContactChoice>
}

/**
 * The project that the mail is or will be filed under, by the same rule as for the contact.
 */
export function MailboxContentProject(cell: CellProps) {
  const t = useT()
  const mail = mailOf(cell)
  if (mail.assignStatus !== 'NOT_YET_ASSIGNED') return <ProjectLabel project={mail.convertedMail?.project} />
  return <ProjectChoice mail={mail}>{pickButton(t('COMMON.PROJECT'))}</ProjectChoice>
}

/**
 * Takes the label first and returns the function that the pickers expect as their children. The
 * label is set only while nothing is shown, because an aria-label would replace the visible choice
 * for screen readers.
 */
const pickButton = (label: string) => (shown: ReactNode) => (
  <button type="button" className={css.pick} aria-label={shown ? undefined : label}>
    {shown}
    <ChevronDown size={14} aria-hidden />
  </button>
)
