import { useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useUploadInlinePicture } from '../../data/inlinePictures.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { hasTouchScreen, useIsScreenFrom } from '../../lib/dom.ts'
import { plainMailToHtml } from '../../lib/text.ts'
import { isDraft, isOnItsWay } from '../../masks/email/EmailStatusBadge.tsx'
import { MaskController } from '../../masks/fields/binding.tsx'
import { MaskTextEditor } from '../../masks/fields/MaskTextEditor.tsx'
import { AttachmentBadges } from '../../masks/files/AttachmentBadges.tsx'
import { MaskGrid } from '../../masks/frame/MaskGrid.tsx'
import { MaskLockProvider } from '../../masks/frame/MaskLockProvider.tsx'
import type { DocumentSource } from '../../masks/frame/useConvertToDocument.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import button from '../../ui/buttons/button.module.css'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { MailFrame } from '../../ui/mail/MailFrame.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { TemplaterPickers } from '../templater/TemplaterPickers.tsx'
import css from './EmailTab.module.css'
import { withShownPictures, withStoredPictures } from './embeddedPictures.ts'
import { emailFields } from './mailFields.ts'
import { QuotedMail } from './QuotedMail.tsx'
import { RecipientsField } from './RecipientsField.tsx'
import { SenderField, useIsSenderNeeded } from './SenderField.tsx'
import { useOwnPictures } from './useOwnPictures.ts'
import { useWriting } from './writing.tsx'

const { Field, PickerField, BusinessPartnerPickerField, ContactPickerField, ProjectPickerField, TopicPickerField } =
  fieldsOf(emailFields)

/** The assignment of a document that was created from an attachment. It is the same as the mail's. */
const documentsOf = ({ projectId, businessPartnerId, businessPartnerType, contactId }: FormValues): DocumentSource => ({
  origin: 'E_MAIL_ATTACHEMENT',
  about: { projectId, businessPartnerId, businessPartnerType, contactId },
})

/** The content and the recipients of a mail, with its assignment beside them. */
export function EmailTab() {
  const { data = {} } = useMask()
  const isWide = useIsScreenFrom('xl')
  const documents = useWatch({ compute: documentsOf })
  const isReadOnly = !isDraft(data)
  return (
    <MaskLockProvider forceLock={isOnItsWay(data)}>
      <div className={css.mail} inert={useWriting().isSending}>
        <Message isReadOnly={isReadOnly} />
        <div className={css.files}>
          <AttachmentBadges documents={documents} {...(isReadOnly && { disabled: true })} />
        </div>
        {isReadOnly ? <Arrived /> : <Body />}
        {/* After the text in the tab order: the user writes first and files the mail afterwards. */}
        <CollapsibleSection
          title={useT()('MASK.INTERNAL_ASSIGNMENT')}
          defaultOpen={isWide}
          className={css.filing}
          headerClassName={css.title}
          collapseContainerStyles={css.fields}
        >
          <MaskGrid columns={isWide ? 1 : undefined}>
            <BusinessPartnerPickerField name="businessPartner" layout="wide" />
            <ContactPickerField name="contact" layout="wide" />
            <ProjectPickerField name="project" layout="wide" />
            <TopicPickerField name="topicMarkList" layout="wide" />
          </MaskGrid>
        </CollapsibleSection>
      </div>
    </MaskLockProvider>
  )
}

/** The text editor, or its place while it is loading. */
const TEXT = '[contenteditable=true], [aria-busy][tabindex]'

/** Rarely needed rows are hidden until they have a value or the user opens them. */
function Message({ isReadOnly }: { isReadOnly: boolean }) {
  const t = useT()
  const isWide = useIsScreenFrom('xl')
  const [revealed, setRevealed] = useState<readonly TextKey[]>([])
  /** What the user opens has the focus: the next keys belong to it. */
  const opened = revealed.at(-1)
  const [cc, bcc] = useWatch({ name: ['cc', 'bcc'] })
  const isSenderNeeded = useIsSenderNeeded()
  const missing = useMissing()
  const isRevealed = (label: TextKey) => !isReadOnly && revealed.includes(label)
  const isShown = {
    'MASK.SENDER': isReadOnly || isSenderNeeded || isRevealed('MASK.SENDER'),
    'MASK.BCC': !!bcc || isRevealed('MASK.BCC'),
    'MASK.CC': !!cc || (isWide && !isReadOnly) || isRevealed('MASK.CC'),
  }
  const hidden = isReadOnly ? [] : (Object.keys(isShown) as (keyof typeof isShown)[]).filter((label) => !isShown[label])
  return (
    <CollapsibleSection
      title={t('MASK.MESSAGE')}
      className={css.message}
      withToggleButton={false}
      defaultOpen
      headerClassName={css.title}
      collapseContainerStyles={css.fields}
      headerBar={
        <div className={css.more}>
          {hidden.map((label) => (
            <button key={label} type="button" className={button.text} onClick={() => setRevealed([...revealed, label])}>
              {t(label)}
            </button>
          ))}
        </div>
      }
    >
      <MaskGrid>
        {isShown['MASK.SENDER'] && <SenderField isReadOnly={isReadOnly} autoFocus={opened === 'MASK.SENDER'} />}
        <RecipientsField
          name="toMailContacts"
          plain="to"
          label="MASK.TO"
          required
          autoFocus={missing === 'to'}
          isReadOnly={isReadOnly}
        />
        {isShown['MASK.CC'] && (
          <RecipientsField
            name="ccMailContacts"
            plain="cc"
            label="MASK.CC"
            autoFocus={opened === 'MASK.CC'}
            isReadOnly={isReadOnly}
          />
        )}
        {isShown['MASK.BCC'] && (
          <RecipientsField
            name="bccMailContacts"
            plain="bcc"
            label="MASK.BCC"
            autoFocus={opened === 'MASK.BCC'}
            isReadOnly={isReadOnly}
          />
        )}
        <Field
          name="subject"
          label="COMMON.SUBJECT"
          layout="long"
          onKeyDown={(event) => {
            if (isReadOnly || event.key !== 'Enter') return
            // Enter moves to the text. By default it would save the mail.
            event.preventDefault()
            event.currentTarget.form?.querySelector<HTMLElement>(TEXT)?.focus()
          }}
        />
        <PickerField
          name="priority"
          label="INPUTS.PRIORITY"
          picker={<EnumPicker of="emailPriority" />}
          text={(priority) => enumerationText('emailPriority', priority)}
          toItem={(id) => (id ? { id } : null)}
          fromItem={({ id }) => id}
          empty={null}
        />
        {!isReadOnly && <TemplaterPickers />}
      </MaskGrid>
    </CollapsibleSection>
  )
}

/** Shows the text as its recipients see it. */
function Arrived() {
  const [rewritten, html, plain] = useWatch({ name: ['rewrittenBodyHtml', 'bodyHtml', 'body'] })
  return (
    <div className={css.arrived}>
      <MailFrame html={rewritten || html || plainMailToHtml(plain)} />
    </div>
  )
}

/** The field in which the user continues a draft. None on touch screens, where the keyboard would cover the form. */
function useMissing(): 'to' | 'text' | undefined {
  const { data = {}, params } = useMask()
  if (!isDraft(data) || hasTouchScreen()) return undefined
  if (!data.to) return 'to'
  // A reply takes over the subject, even an empty one. By default a new mail begins in its subject.
  return data.id || data.subject || params.mode ? 'text' : undefined
}

const tools = [textBuildingBlocks]

/** The text editor fills the remaining height. */
function Body() {
  const t = useT()
  const uploadPicture = useUploadInlinePicture()
  const { isWriting, during, editor } = useWriting()
  const missing = useMissing()
  const ownPictures = useOwnPictures()
  const embedded = useMask().data?.embeddedPictures
  const { getValues } = useFormContext()
  return (
    <div className={css.body} aria-busy={isWriting}>
      <MaskController
        name="bodyHtml"
        render={({ field }) => (
          <MaskTextEditor
            name="bodyHtml"
            isHtml
            aria-label={t('MASK.MESSAGE')}
            applyZoomLevel={false}
            minRows={14}
            tools={tools}
            uploadPicture={(file) => during(uploadPicture(file))}
            leavesDrops
            onInitialized={(made) => {
              editor.current = made
            }}
            autoFocus={missing === 'text'}
            ownPictures={ownPictures}
            value={withShownPictures(field.value ?? '', embedded)}
            laterText={() => withShownPictures(getValues('bodyHtml') ?? '', embedded)}
            error={field.error}
            onChange={(html) => field.onChange(withStoredPictures(html, embedded))}
            onBlur={field.onBlur}
          />
        )}
      />
      <QuotedMail />
    </div>
  )
}
