/*
 * Shows one stored mail read-only, as status, body, attachments and a block with sender, date and
 * recipients. PreviewForm receives the field list and the query variables, and the parts below it
 * read the loaded mail from the form context instead of taking it as props. The head block is
 * built once and placed by screen width: before the body on narrow screens, after the attachments
 * on wide ones. Whether the recipients are unfolded is the only state kept here.
 */
import { ChevronsDownUp, ChevronsUpDown } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { type Attachment, AttachmentsContext, useAttachments } from '../../data/files.tsx'
import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { plainMailToHtml } from '../../lib/text.ts'
import { type EmailState, EmailStatusBadge } from '../../masks/email/EmailStatusBadge.tsx'
import { AttachmentBadges } from '../../masks/files/AttachmentBadges.tsx'
import { attachment } from '../../masks/files/attachments.tsx'
import { MaskLockProvider } from '../../masks/frame/MaskLockProvider.tsx'
import { InfoCard, InfoCards } from '../../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../../masks/preview/PreviewForm.tsx'
import type { RecordOf } from '../../model/fields.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { MailAddress } from '../../ui/mail/MailAddress.tsx'
import { MailFrame } from '../../ui/mail/MailFrame.tsx'
import { Recipients } from '../../ui/mail/Recipients.tsx'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import css from './EmailPreview.module.css'

/**
 * Serves both as the query selection and, through `as const`, as the source of the `Shown` type. A
 * part that reads another field of the mail needs it listed here first, or the type check fails.
 */
const emailPreviewFields = {
  id: null,
  subject: null,
  date: null,
  from: null,
  to: null,
  cc: null,
  kind: null,
  body: null,
  bodyHtml: null,
  rewrittenBodyHtml: null,
  projectId: null,
  businessPartnerId: null,
  businessPartnerType: null,
  contactId: null,
  attachmentList: [{ id: null, fileName: null, displayFilename: null, fileInfos: attachment.fileInfos }],
  saveSendMailJob: { id: null, errorMessages: null, jobState: null },
} as const

/** The preview of a received, sent or unsent mail, as its recipients see it. */
export function EmailPreview(props: PreviewProps) {
  const isWide = useIsScreenFrom('xl')
  // Matters only on narrow screens, since a wide one shows the recipients regardless. The value
  // survives a change of width.
  const [isUnfolded, unfold] = useState(false)
  // Leaving out `onToggle` on a wide screen also removes the button, because `Head` draws it only
  // when there is a handler.
  const head = <Head hasRecipients={isWide || isUnfolded} onToggle={isWide ? undefined : () => unfold(!isUnfolded)} />
  return (
    <PreviewForm {...props} showsOne fields={emailPreviewFields} vars={vars} title="subject">
      <Status onEdit={props.onEdit} />
      {!isWide && head}
      <Body />
      <Files />
      {isWide && head}
    </PreviewForm>
  )
}
/** The server replaces the addresses of embedded pictures with ones that a browser can load. */
const vars = { rewriteInlineAttachements: true }

type Shown = RecordOf<'eMail', typeof emailPreviewFields>
/**
 * Without arguments, `useWatch` subscribes to the whole form found in the context. It therefore
 * works only in components rendered inside the form, not in `EmailPreview` itself.
 */
const useMail = () => useWatch() as Shown

/** The status of the mail. If sending has failed, it opens the form to try again. */
function Status({ onEdit }: Pick<PreviewProps, 'onEdit'>) {
  const mail = useMail()
  const openMask = useMaskModal()
  // A caller's own edit action wins. Without one, the mask of this same mail opens in a modal.
  const errorAction = onEdit ?? (() => openMask({ entity: 'eMail', id: mail.id }))
  return <EmailStatusBadge {...(mail as EmailState)} options={{ errorAction }} />
}

function Body() {
  const { id, rewrittenBodyHtml, bodyHtml, body } = useMail()
  // The key gives each mail a new frame, so nothing of the previous one remains. `||` also skips
  // empty strings: with '' as rewritten HTML and null as `bodyHtml`, the plain text is converted
  // and shown.
  return <MailFrame key={id} html={rewrittenBodyHtml || bodyHtml || plainMailToHtml(body)} />
}

interface HeadProps {
  hasRecipients: boolean
  /** Expands the recipients. Only set if they are collapsed at first. */
  onToggle?: () => void
}

function Head({ hasRecipients, onToggle }: HeadProps) {
  const t = useT()
  // `id` is only needed as the key of the recipient lists, which resets their state when another
  // mail is shown.
  const { id, from, date, to, cc } = useMail()
  return (
    <div className={css.head}>
      <InfoCards>
        <InfoCard label="MASK.SENDER">{from && <MailAddress address={from} />}</InfoCard>
        {date && (
          <InfoCard label="COMMON.DATE.TIME">
            {t('TIME.TIME_DATE', { dateTimeString: formatDateTime(date, 'DATE_TIME_SIMPLE') })}
          </InfoCard>
        )}
        {hasRecipients && (
          <>
            <InfoCard label="MASK.TO">
              <Recipients key={id} addresses={to} />
            </InfoCard>
            <InfoCard label="MASK.CC">
              <Recipients key={id} addresses={cc} />
            </InfoCard>
          </>
        )}
      </InfoCards>
      {onToggle && (
        <IconButtonWithTooltip
          className={css.toggle}
          size="large"
          icon={hasRecipients ? <ChevronsDownUp size={20} /> : <ChevronsUpDown size={20} />}
          tooltip={t('EMAIL.RECIPIENTS')}
          aria-expanded={hasRecipients}
          onClick={onToggle}
        />
      )}
    </div>
  )
}

function Files() {
  const { attachmentList, projectId, businessPartnerId, businessPartnerType, contactId } = useMail()
  const about = { projectId, businessPartnerId, businessPartnerType, contactId }
  // `||` falls back to the stored file name if the display name is empty. The memo keeps the same
  // array until the attachment list changes, so that `useAttachments` does not get a new one on
  // each render.
  const files = useMemo(
    () => (attachmentList ?? []).map((file) => ({ ...file, fileName: file.displayFilename || file.fileName })),
    [attachmentList],
  )
  const state = useAttachments(files as Attachment[])
  // This return has to stay below the hooks, which React requires to run in the same order on each
  // render.
  if (!files.length) return null
  return (
    <AttachmentsContext value={state}>
      <MaskLockProvider forceLock>
        <div className={css.files}>
          <AttachmentBadges documents={{ origin: 'E_MAIL_ATTACHEMENT', about }} />
        </div>
      </MaskLockProvider>
    </AttachmentsContext>
  )
}
