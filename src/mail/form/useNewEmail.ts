import { useEffect, useEffectEvent, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyRequest, AnyShape } from '../../data/request.ts'
import type { EmailMode } from '../../masks/email/emailActions.tsx'
import { getDefaultMailRecipients } from '../../masks/email/recipients.ts'
import type { EmailTemplate } from '../../masks/email/useEmailTemplates.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { idsOf } from '../../masks/record/fieldEffects.ts'
import type { FormDefinition, FormSource, NewRecord } from '../../masks/record/form.ts'
import { idLinksOf } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import type { EntityType } from '../../model/index.ts'
import { signatureFields } from '../signatures.tsx'
import {
  earlierText,
  type TextSource,
  textWith,
  toPlainText,
  toTemplateRef,
  useFillTextmarks,
} from '../templater/emailText.ts'
import { toTemplateVariables } from '../templater/processTemplate.ts'
import { useLastTemplate } from '../templater/useLastTemplate.ts'
import { embeddedPictures } from './embeddedPictures.ts'
import { followUpOf, isEmailMode } from './followUps.ts'
import { identify } from './knownRecipients.ts'
import { emailFields } from './mailFields.ts'
import { filingMarks, unfilledMarks } from './outgoing.ts'
import { readParams } from './params.ts'
import { useSenderMailboxes } from './SenderField.tsx'
import { recipientsOf, toAddresses, toStored } from './storedRecipients.ts'
import type { FilesToCopy } from './useFiles.ts'

/**
 * Prepares a new mail with recipients, subject and text before the form opens, so that nothing changes while the user
 * is writing.
 */
export function useNewEmail(mask: MaskConfig, form: FormDefinition, created: NewRecord): FormSource {
  const isNew = mask.isCreateMode
  const write = useWriteEmail(mask)
  const [attempt, setAttempt] = useState(0)
  const [{ record, failed }, setWritten] = useState<{ record?: FormValues; failed?: boolean }>({})

  // Loads the mailboxes before the form opens, because it shows the sender only if there are several.
  useSenderMailboxes({ skip: !isNew })
  const { origin } = created
  // Without its original, the mail would have no recipients and belong to no company.
  const isOriginMissing = origin.failed && !origin.pending
  const isReady = isNew && !origin.pending && !isOriginMissing
  const begin = useEffectEvent(() => write(created, idLinksOf(form)))
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt starts again
  useEffect(() => {
    if (!isReady) return
    let isOver = false
    begin().then(
      (record) => isOver || setWritten({ record }),
      (error: unknown) => {
        console.error('A new e-mail could not be prepared.', error)
        if (!isOver) setWritten({ failed: true })
      },
    )
    return () => {
      isOver = true
    }
  }, [isReady, attempt])

  return {
    state: record ? 'ready' : failed || isOriginMissing ? 'failed' : 'loading',
    record,
    refetch: () => {
      if (isOriginMissing) return void origin.refetch().catch(() => {})
      if (!failed) return
      setWritten({})
      setAttempt(attempt + 1)
    },
  }
}

function useWriteEmail(mask: MaskConfig) {
  const user = useUser()!
  const read = useReadRecords()
  const fill = useFillTextmarks()
  const readTexts = useReadTexts(mask)

  return async (created: NewRecord, links: ReturnType<typeof idLinksOf>): Promise<FormValues> => {
    const { params } = mask
    const origin: AnyRecord = created.origin.data ?? {}
    const mode = isEmailMode(params.mode) ? params.mode : undefined
    const given = readParams(params)
    const [source, mailboxes, { template, signature }] = await Promise.all([
      mode && readOne(read, 'eMail', Number(params.templateId), sourceFields),
      read({ untyped: true, entity: 'mailboxConfiguration', data: { id: null, smtpAddress: null } }),
      readTexts(mode, params, given.template),
    ])
    if (mode && !source) throw new Error('The e-mail to follow up is not there.')
    const senders: string[] = mailboxes.map(({ smtpAddress }) => smtpAddress)

    const about = source ?? { ...created.values, project: created.values.project ?? given.ticket?.project }
    const { businessPartner = null, contact = null, project = null, topicMarkList = null } = about
    const linked = { businessPartner, contact, project }
    const mail: FormValues = {
      userId: user.benutzerCode,
      kind: 'ENTWURF_HTML',
      from: [params.senderAddress, user.email].find((address) => address && senders.includes(address)) ?? '',
      to: '',
      cc: '',
      bcc: '',
      subject: '',
      priority: null,
      ...linked,
      ...idsOf(links, linked),
      topicMarkList,
    }
    if (mode && source)
      Object.assign(mail, followUpOf(mode, source, { own: user.email, from: mail.from, mailboxes: senders }))
    // The recipients of a reply do not change with its assignment.
    mail.isAddressed = source ? !!mail.to : given.receivers.length > 0
    const proposed = [...(getDefaultMailRecipients(origin) ?? []), ...given.receivers]
    const [to, cc] = await Promise.all([
      source ? identify(recipientsOf('', mail.to), read) : recipientsOf(toStored(proposed), ''),
      identify(recipientsOf('', mail.cc), read),
    ])
    Object.assign(mail, { to: toAddresses(to), toMailContacts: toStored(to), ccMailContacts: toStored(cc) })

    const variables = toTemplateVariables(mail, given.variables)
    // If the request fails, the text marks stay visible. The mail cannot be sent with them.
    const filled = (html: string | null | undefined) => fill(html, variables).catch(() => html ?? '')
    const [text, signed, subject] = await Promise.all([
      filled(template?.body),
      filled(signature?.body),
      source ? '' : filled(template?.subject),
    ])
    const {
      earlier = '',
      longQuote = '',
      filingMarks: marks = '',
    } = source ? earlierText(source, mode === 'sendAgain') : {}
    return {
      ...mail,
      subject: mail.subject || toPlainText(subject),
      subjectMarks: unfilledMarks(subject),
      bodyHtml: (mode === 'sendAgain' ? '' : textWith(text, signed, !!source)) + earlier,
      templateText: text,
      longQuote,
      embeddedPictures: source && (await embeddedPicturesOf(source, read)),
      emailTemplate: template ?? null,
      emailSignature: signature ?? null,
      filingMarks: given.ticket ? filingMarks(given.ticket, user.kundennummer) : marks,
      filesToCopy: filesOf(mask, origin, source),
    }
  }
}

/** The template and the signature of a new mail: the given ones, or those that were used last. */
function useReadTexts(mask: MaskConfig) {
  const read = useReadRecords()
  const { value: lastTemplate } = useLastTemplate(mask)
  const lastSignature = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  return async (mode: EmailMode | undefined, { forceNoTemplate }: MaskConfig['params'], given?: EmailTemplate) => {
    const isPlain = mode === 'sendAgain' || forceNoTemplate === 'true'
    const { id } = (!isPlain && lastTemplate) || {}
    const { id: signatureId } = (!isPlain && lastSignature.value) || {}
    if (given?.signature && given.signature.id !== signatureId) void lastSignature.set(toTemplateRef(given.signature))
    const [template, signature] = await Promise.all([
      given ?? (id === undefined ? undefined : readOne(read, 'eMailTemplate', id, textFields)),
      given?.signature ??
        (signatureId === undefined ? undefined : readOne(read, 'eMailSignature', signatureId, signatureFields)),
    ])
    return { template: template as TextSource | undefined, signature: signature as TextSource | undefined }
  }
}

type Read = ReturnType<typeof useReadRecords>

async function readOne(read: Read, entity: EntityType, id: number | string, data: AnyShape, vars?: AnyRequest['vars']) {
  // The server ignores the filter for signatures and always returns all of them.
  const records = await read({ untyped: true, entity, data, vars, filter: [{ id: { $eq: id } }] })
  return records.find((record) => String(record.id) === String(id))
}

/** The files to copy: those of a forwarded mail, or of a document or letter that is sent by mail. */
function filesOf({ params, template }: MaskConfig, origin: AnyRecord, source?: FormValues): FilesToCopy | undefined {
  const idsOf = (records: readonly AnyRecord[] = []): number[] => records.map(({ id }) => id)
  if (source)
    return ['forward', 'sendAgain'].includes(params.mode ?? '')
      ? { type: 'E_MAIL_ATTACHEMENT', ids: idsOf(source.attachmentList) }
      : undefined
  if (template?.entity === 'letter') return { type: 'LETTER', ids: [template.id] }
  if (template?.entity === 'document') return { type: 'DOCUMENT', ids: [template.id, ...idsOf(origin.childDocuments)] }
  return undefined
}

/** `rewrittenBodyHtml` is excluded: it is as long as the text, and only mails with embedded pictures need it. */
const { rewrittenBodyHtml: _, ...sourceFields } = emailFields

async function embeddedPicturesOf({ id, bodyHtml }: FormValues, read: Read) {
  if (!/\bcid:/i.test(bodyHtml ?? '')) return undefined
  const vars = { rewriteInlineAttachements: true }
  const shown = await readOne(read, 'eMail', id, { id: null, rewrittenBodyHtml: null }, vars)
  return embeddedPictures(bodyHtml, shown?.rewrittenBodyHtml)
}

const textFields = { ...signatureFields, subject: null, attachmentList: [{ id: null }] } as const
