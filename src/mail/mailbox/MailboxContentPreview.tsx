import { Check, MailCheck } from 'lucide-react'
import { type ReactNode, useDeferredValue } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { MarkedText } from '../../i18n/MarkedText.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { InfoCard, InfoCards } from '../../masks/preview/InfoCards.tsx'
import { PreviewWrapper } from '../../masks/preview/PreviewWrapper.tsx'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import button from '../../ui/buttons/button.module.css'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { MailAddress } from '../../ui/mail/MailAddress.tsx'
import { MailFrame } from '../../ui/mail/MailFrame.tsx'
import { Recipients } from '../../ui/mail/Recipients.tsx'
import { WorkingIcon } from '../../ui/waiting/Spinner.tsx'
import type { Choice } from './choices.ts'
import { ContactLabel, ProjectLabel } from './labels.tsx'
import css from './mailbox.module.css'
import { isAssigned, type MailboxContent } from './mailboxContent.ts'
import { useMailboxContentManagerContext } from './manager.tsx'
import { ContactChoice, ProjectChoice } from './suggestionPickers.tsx'

interface Props {
  mailboxContent: MailboxContent
  /** The mail that the user will probably read next. */
  next?: MailboxContent
  onCloseClicked: () => void
  /** The buttons in its header. */
  actions?: ReactNode
}

/**
 * The preview of a mail beside the list, with the company and project that it will be filed under. While several are
 * selected, it is only for reading.
 */
export function MailboxContentPreview({ mailboxContent: mail, next, onCloseClicked, actions }: Props) {
  const isReading = useTableValue(({ selectedFlatRows }) => selectedFlatRows.length > 1)
  const { choiceOf } = useMailboxContentManagerContext()
  const ahead = useDeferredValue(next && isShort(next) ? next : undefined, undefined)
  const loaded = ahead && ahead.id !== mail.id ? [mail, ahead] : [mail]
  return (
    <PreviewWrapper title={mail.title || '-'} onClose={onCloseClicked} actions={actions}>
      {isAssigned(mail) && <AssignedBanner mail={mail} />}
      {mail.assignStatus !== 'NOT_YET_ASSIGNED' ? (
        <Filed mail={mail} />
      ) : isReading ? (
        <Filing {...choiceOf(mail)} />
      ) : (
        <Choices key={mail.id} mail={mail} />
      )}
      <InfoCards>
        <InfoCard label="MASK.SENDER">{mail.from && <MailAddress address={mail.from} />}</InfoCard>
        <InfoCard label="MASK.TO">
          <Recipients key={mail.id} addresses={mail.to} />
        </InfoCard>
        <InfoCard label="MASK.CC">
          <Recipients key={mail.id} addresses={mail.cc} />
        </InfoCard>
        <InfoCard label="COMMON.DATE.TIME">{formatDateTime(mail.date, 'DATE_TIME_SIMPLE')}</InfoCard>
      </InfoCards>
      {loaded.map(({ id, body }) => (
        <MailFrame key={id} html={body} isAhead={id !== mail.id} />
      ))}
    </PreviewWrapper>
  )
}

/** Very long mails are not preloaded, because that would slow down the current one. */
const isShort = ({ body }: MailboxContent) => (body ?? '').length < 100_000

function AssignedBanner({ mail: { convertedMail } }: { mail: MailboxContent }) {
  const t = useT()
  const values = {
    user: convertedMail?.user?.displayName ?? '',
    date: formatDateTime(convertedMail?.insertTime, 'DATE_SIMPLE_4YEAR') ?? '',
  }
  return (
    <p className={css.assigned}>
      <Check size={20} aria-hidden />
      <span>
        {convertedMail ? (
          <MarkedText text="MAIL_ASSIGN_STATUS.ALREADY_ASSIGNED_EXTENDED" values={values} />
        ) : (
          t('MAIL_ASSIGN_STATUS.ALREADY_ASSIGNED')
        )}
      </span>
    </p>
  )
}

const Filed = ({ mail: { convertedMail: filed } }: { mail: MailboxContent }) => (
  <Filing contact={filed?.contact ?? filed?.businessPartner?.data} project={filed?.project} />
)

const Filing = ({ contact, project }: Partial<Choice>) => (
  <InfoCards>
    <InfoCard label="COMMON.CONTACT">{contact && <ContactLabel contact={contact} />}</InfoCard>
    <InfoCard label="COMMON.PROJECT">{project && <ProjectLabel project={project} />}</InfoCard>
  </InfoCards>
)

/** Phones have the button at the bottom of the screen. */
function Choices({ mail }: { mail: MailboxContent }) {
  const t = useT()
  const { canAssign, assign, actionOn } = useMailboxContentManagerContext()
  const isPhone = !useIsScreenFrom('sm')
  const running = actionOn([mail])
  const Icon = running === 'assign' ? WorkingIcon : MailCheck
  return (
    <div className={css.filing}>
      <ContactChoice mail={mail}>
        {(shown) => <PickerTargetButton label={t('COMMON.CONTACT')} value={shown} />}
      </ContactChoice>
      <ProjectChoice mail={mail}>
        {(shown) => <PickerTargetButton label={t('COMMON.PROJECT')} value={shown} />}
      </ProjectChoice>
      {!isPhone && (
        <button
          type="button"
          className={button.primary}
          disabled={!canAssign([mail]) || !!running}
          onClick={() => void assign([mail])}
        >
          <Icon size={20} strokeWidth={1.75} aria-hidden />
          {t('ASSIGN_INCOMING_EMAILS.ASSIGN')}
        </button>
      )}
    </div>
  )
}
