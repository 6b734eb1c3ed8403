import { useEffect, useEffectEvent, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyShape } from '../../data/request.ts'
import { getDefaultMailRecipients, type MailRecipient } from '../../masks/email/recipients.ts'
import type { FormSource } from '../../masks/form.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { useMaskTemplate } from '../../masks/template.ts'
import type { FormValues } from '../../masks/values.ts'
import {
  foreignText,
  quoteOf,
  type TextSource,
  textWith,
  toPlainText,
  useFillTextmarks,
} from '../templater/emailText.ts'
import { toTemplateVariables } from '../templater/processTemplate.ts'
import { emailFields } from './fields.ts'
import { followUpOf, isEmailMode } from './followUps.ts'
import { filingMarks } from './outgoing.ts'
import { readParams } from './params.ts'
import { bareAddress, freeAddressRecipient, recipientsOf, toAddresses, toStored } from './recipients.ts'
import type { FilesToCopy } from './useFiles.ts'

/**
 * A new mail as it opens: addressed, with its subject, and with a text that can be written on. All of that is there
 * before the form is, so that nothing changes under the hands of whoever writes.
 */
export function useNewEmail(mask: MaskConfig): FormSource {
  const isNew = mask.isCreateMode
  const origin = useMaskTemplate(mask, !isNew)
  const write = useWriteEmail()
  const [attempt, setAttempt] = useState(0)
  const [{ record, failed }, setWritten] = useState<{ record?: FormValues; failed?: boolean }>({})

  const isReady = isNew && !origin.pending
  const begin = useEffectEvent(() => write(mask, origin.data ?? {}))
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt begins anew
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
    state: record ? 'ready' : failed ? 'failed' : 'loading',
    record,
    refetch: () => {
      if (!failed) return
      setWritten({})
      setAttempt(attempt + 1)
    },
  }
}

function useWriteEmail() {
  const user = useUser()!
  const read = useReadRecords()
  const fill = useFillTextmarks()
  const { value: lastTemplate } = useSetting(SettingsCatalogue.lastUsedEmailTemplate())
  const { value: lastSignature } = useSetting(SettingsCatalogue.lastUsedEmailSignature())

  const readOne = async (entity: 'eMail' | 'eMailTemplate' | 'eMailSignature', id: number | string, data: AnyShape) => {
    // Signatures always come all together.
    const records = await read({ untyped: true, entity, data, filter: [{ id: { $eq: id } }] })
    return records.find((record) => String(record.id) === String(id))
  }

  return async (mask: MaskConfig, origin: AnyRecord): Promise<FormValues> => {
    const { params } = mask
    const given = readParams(params)
    const { mode } = params
    const source = isEmailMode(mode) ? await readOne('eMail', Number(params.templateId), emailFields) : undefined
    const isSentAgain = mode === 'sendAgain'
    const isPlain = isSentAgain || params.forceNoTemplate === 'true'

    const [mailboxes, template, signature] = await Promise.all([
      read({ untyped: true, entity: 'mailboxConfiguration', data: { id: null, smtpAddress: null } }),
      given.template ?? (!isPlain && lastTemplate ? readOne('eMailTemplate', lastTemplate.id, textFields) : undefined),
      given.template?.signature ??
        (!isPlain && lastSignature ? readOne('eMailSignature', lastSignature.id, signatureFields) : undefined),
    ])
    const addresses: string[] = mailboxes.map(({ smtpAddress }) => smtpAddress)
    const own = [params.senderAddress, user.email].find((address) => address && addresses.includes(address))

    const about = source ?? { ...origin, project: origin.project ?? given.ticket?.project }
    const { businessPartner = null, contact = null, project = null, topicMarkList = null } = about
    const mail: FormValues = {
      userId: user.benutzerCode,
      kind: 'ENTWURF_HTML',
      priority: null,
      subject: '',
      from: own ?? '',
      businessPartner,
      contact,
      project,
      topicMarkList,
      businessPartnerId: businessPartner?.id ?? 0,
      businessPartnerType: businessPartner?.businessPartnerType ?? 'LIEFERANT',
      contactId: contact?.id ?? 0,
      projectId: project?.id ?? 0,
      ...(source && isEmailMode(mode) && followUpOf(mode, source, { own: user.email, mailboxes: addresses })),
    }
    const to = source
      ? await identify(recipientsOf('', mail.to), read)
      : [...(getDefaultMailRecipients(origin) ?? []), ...given.receivers]
    const recipients = {
      to: toAddresses(to),
      toMailContacts: toStored(to),
      ...(source && { cc: mail.cc, ccMailContacts: toStored(await identify(recipientsOf('', mail.cc), read)) }),
    }

    const variables = toTemplateVariables({ ...mail, ...recipients }, given.variables)
    // Without an answer the marks stay, for everybody to see; the mail does not leave with them.
    const filled = ({ body = '' }: TextSource = { id: 0 }) => fill(body, variables).catch(() => body ?? '')
    const [text, signed, subject] = await Promise.all([
      filled(template as TextSource),
      filled(signature as TextSource),
      source ? mail.subject : filled({ id: 0, body: template?.subject }).then(toPlainText),
    ])
    const quote = source ? (isSentAgain ? foreignText(source.bodyHtml) : quoteOf(source)) : ''
    return {
      ...mail,
      ...recipients,
      subject: subject ?? '',
      quote,
      filingMarks: given.ticket ? filingMarks(given.ticket, user.kundennummer) : '',
      filesToCopy: filesOf(mask, origin, source),
      bodyHtml: (isSentAgain ? '' : textWith(text, signed)) + quote,
      emailTemplate: template ?? null,
      emailSignature: signature ?? null,
    }
  }
}

/** A forwarded mail takes its files along; so does a document or letter that is mailed. */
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

const signatureFields = { id: null, name: null, body: null } as const
const textFields = { ...signatureFields, subject: null, attachmentList: [{ id: null }] } as const

/** Finds the people and companies behind plain addresses; a person comes before the company. */
async function identify(recipients: MailRecipient[], read: ReturnType<typeof useReadRecords>) {
  if (!recipients.length) return recipients
  const addresses = recipients.map(({ mailAddress }) => bareAddress(mailAddress))
  const isOneOfThem = { eMail: { $in: addresses } }
  const find = async (prefix: string, entity: 'contact' | 'customer' | 'supplier', type?: string) => {
    const filter = [isOneOfThem, ...(type ? [{ businessPartnerType: { $eq: type } }] : [])]
    const found = await read({ untyped: true, entity, data: { id: null, eMail: null }, filter }).catch(() => [])
    return found.map(({ id, eMail }) => [bareAddress(eMail ?? ''), `${prefix}_${id}`] as const)
  }
  const found = await Promise.all([
    find('KundeAp', 'contact', 'KUNDE'),
    find('LieferantAp', 'contact', 'LIEFERANT'),
    find('Kunde', 'customer'),
    find('Lieferant', 'supplier'),
  ])
  // The first one who has an address keeps it.
  const ids = new Map(found.flat().reverse())
  return recipients.map(({ mailAddress }, index) => ({
    ...freeAddressRecipient(mailAddress),
    ...(ids.has(addresses[index]!) && { id: ids.get(addresses[index]!)! }),
  }))
}
