import type { ReactNode } from 'react'
import { plainMailToHtml } from '../../lib/text.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { EmailStatusBadge, isDraft, isOnItsWay } from '../../masks/email/EmailStatusBadge.tsx'
import { recipientOf } from '../../masks/email/recipients.ts'
import { topicRelation } from '../../masks/fields/topicMarks.ts'
import { useMask } from '../../masks/mask.tsx'
import { withRecord } from '../../masks/maskOf.tsx'
import { defineForm } from '../../masks/record/form.ts'
import { partnerOfProject } from '../../masks/record/linkedRecords.ts'
import { useRecordSource } from '../../masks/record/useRecordSource.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { disableTextmarks } from '../../ui/richText/emailHtml.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { splitDraft } from '../templater/emailText.ts'
import { EmailHeader } from './EmailHeader.tsx'
import { EmailTab } from './EmailTab.tsx'
import { embeddedPictures, withShownPictures } from './embeddedPictures.ts'
import { leftOutOfDraft, withoutSender } from './followUps.ts'
import { emailFields } from './mailFields.ts'
import { outgoingText, withFilingMarks } from './outgoing.ts'
import { recipientsOf, toAddresses, toStored, withAllRecipients } from './storedRecipients.ts'
import { useFirstFiles } from './useFiles.ts'
import { useNewEmail } from './useNewEmail.ts'
import { useMustStay, useSendEmail } from './useSendEmail.ts'
import { WritingProvider } from './writing.tsx'

const emailForm = defineForm({
  entity: 'eMail',
  fields: emailFields,
  startsIn: 'subject',
  // The server replaces the addresses of embedded pictures with ones that a browser can load.
  vars: { rewriteInlineAttachements: true },
  attachments: 'attachmentList',
  maxAttachmentTotalSize: 50 * 2 ** 20,
  takesFiles: (mail) => isDraft(mail) && !isOnItsWay(mail),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: EmailTab }, 'history'],
  subTitle: ({ subject }) => subject ?? '',
  Actions: EmailHeader,
  Frame: EmailFrame,

  useSource: (mask, form, created) => {
    const stored = useRecordSource(mask, form)
    const written = useNewEmail(mask, form, created)
    return mask.isCreateMode ? { ...written, keep: stored.keep } : stored
  },
  read: ({ attachmentList = [], ...mail }) => ({
    ...mail,
    ...(mail.id && isDraft(mail) && editable(mail)),
    attachmentList: attachmentList.map((file: FormValues) => ({
      ...file,
      fileName: file.displayFilename || file.fileName,
    })),
  }),
  idLinks: { project: { to: 'projectId', empty: 0 } },
  effects: {
    // The server needs every list of recipients twice: with their records, and as plain addresses.
    toMailContacts: (stored) => ({ to: toAddresses(recipientsOf(stored, '')) }),
    ccMailContacts: (stored) => ({ cc: toAddresses(recipientsOf(stored, '')) }),
    bccMailContacts: (stored) => ({ bcc: toAddresses(recipientsOf(stored, '')) }),
    project: partnerOfProject,
    // A company that the user only chooses to file the mail does not receive it.
    contact: (contact, _previous, { values, chosen }) =>
      chosen.has('contact') || values.to ? addressTo(contact, values) : undefined,
    from: (from, _previous, { values }) => withoutSender(from, values),
  },
  // The parts of one text. Only the first is in the editor.
  inseparable: [['bodyHtml', 'longQuote', 'filingMarks']],
  input: (input, { mask, values, stored }) => ({
    ...input,
    ...(mask.isCreateMode && { date: new Date().toISOString() }),
    ...('bodyHtml' in input && {
      bodyHtml: withFilingMarks(wholeText(values), (values as FormValues).filingMarks),
      // The editor has converted the text.
      ...(stored.kind === 'ENTWURF' && { kind: 'ENTWURF_HTML' }),
    }),
  }),
  relations: topicRelation,
  // The answer to a save contains the stored addresses of embedded pictures, which a browser cannot load.
  answer: (saved, { values }) => ({
    ...saved,
    rewrittenBodyHtml: isDraft(saved)
      ? withShownPictures(saved.bodyHtml ?? '', (values as FormValues).embeddedPictures)
      : values.rewrittenBodyHtml,
  }),
})

/** The recipients and the text of a stored draft, without what the user does not edit. */
function editable(draft: FormValues) {
  const { kind, bodyHtml, body, rewrittenBodyHtml } = draft
  // An empty text of an HTML draft was emptied by the user.
  const isPlain = bodyHtml == null || (kind === 'ENTWURF' && !bodyHtml)
  const html = isPlain ? plainMailToHtml(body) : bodyHtml
  return {
    ...withAllRecipients(draft),
    leftOut: leftOutOfDraft(draft),
    ...splitDraft(html),
    embeddedPictures: /\bcid:/i.test(html) ? embeddedPictures(html, rewrittenBodyHtml) : undefined,
  }
}

/**
 * The text with the quoted mail that is too long for the editor. Each is cleaned separately, because the styles of the
 * quoted mail must not apply to the text.
 */
const wholeText = ({ bodyHtml, longQuote }: FormValues) =>
  outgoingText(bodyHtml ?? '') + (longQuote ? disableTextmarks(outgoingText(longQuote)) : '')

/**
 * Addresses a new mail to the selected contact, unless the user has already chosen recipients. Without an address there
 * is no recipient: another person of the company would get the mail.
 */
const addressTo = (contact: FormValues | null, { id, isAddressed, businessPartner }: FormValues) =>
  id || isAddressed
    ? undefined
    : { toMailContacts: contact ? toStored([recipientOf(contact, businessPartner?.businessPartnerType)]) : '' }

/** The form to write, send, answer and file e-mails. */
export const EmailMask = withRecord(
  () => emailForm,
  (props: MaskProps) => (
    <WritingProvider>
      <DefinedMask form={emailForm} {...props} />
    </WritingProvider>
  ),
)

function EmailFrame({ children }: { children: ReactNode }) {
  useFirstFiles()
  return (
    <>
      {useMask().data?.saveSendMailJob && <Status />}
      {children}
    </>
  )
}

function Status() {
  const { data } = useMask()
  const send = useSendEmail()
  const mustStay = useMustStay()
  return <EmailStatusBadge {...data} options={{ errorAction: () => void send(), disabled: mustStay }} />
}
