import { useRef } from 'react'
import { useFormContext } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useT } from '../../i18n/texts.ts'
import type { EmailTemplate } from '../../masks/email/useEmailTemplates.ts'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { unfilledMarks } from '../form/outgoing.ts'
import { readParams } from '../form/params.ts'
import { useTemplateFiles } from '../form/useFiles.ts'
import { useWriting } from '../form/writing.tsx'
import { signatureFields } from '../signatures.tsx'
import {
  followRecipient,
  hasOwnText,
  markNames,
  quotedIn,
  signatureIn,
  signedWith,
  type TextSource,
  textWith,
  toPlainText,
  toTemplateRef,
  useFillTextmarks,
  withoutTemplate,
} from './emailText.ts'
import { toTemplateVariables } from './processTemplate.ts'
import { useLastTemplate } from './useLastTemplate.ts'

/** Applies another template or signature to the mail. */
export function useEmailTemplater() {
  const t = useT()
  const { confirm } = useDialogs()
  const mask = useMask()
  const { data = {}, params, isCreateMode } = mask
  const { getValues, setValue } = useFormContext()
  const { during, editor } = useWriting()
  const fill = useFillTextmarks()
  const read = useReadRecords()
  const takeTemplateFiles = useTemplateFiles()
  const lastTemplate = useLastTemplate(mask, data)
  const lastSignature = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  const given = readParams(params)
  const { bodyHtml, subject } = data
  const templateText = useRef<string>(data.templateText ?? '')
  /**
   * The last automatically written text. As long as the user has not changed it, another recipient fills it again. The
   * subject of a reply is not part of it, because it does not come from a template.
   */
  const written = useRef<FormValues>(
    !isCreateMode || params.mode === 'sendAgain' ? {} : { bodyHtml, subject: params.mode ? undefined : subject },
  )

  const set = (name: string, value: unknown) => setValue(name, value, { shouldDirty: true, shouldValidate: true })
  const filled = (html: string | null | undefined) => fill(html, toTemplateVariables(getValues(), given.variables))
  /** The lines that the program can have put into the signature. A draft does not store which one it contains. */
  const insertedSignature = async () => {
    const bodyHtml = getValues('bodyHtml')
    if (bodyHtml === written.current.bodyHtml) return signatureIn(bodyHtml)
    const signatures = await read({ untyped: true, entity: 'eMailSignature', data: signatureFields })
    return filled(signatures.map(({ body }) => body).join('<hr>'))
  }

  /** Whether replacing the template would lose something that the user has written. */
  const hasText = async () => {
    const inserted = await insertedSignature()
    return hasOwnText(signedWith(getValues('bodyHtml') ?? '', '', inserted), templateText.current)
  }

  /** The subjects that a template can have given to a draft, which does not store its template. */
  const subjectsOfDraft = async () => {
    if (isCreateMode) return []
    const templates = await read({ untyped: true, entity: 'eMailTemplate', data: { id: null, subject: null } })
    const subjects = await filled(templates.map(({ subject }) => subject ?? '').join('<hr>'))
    return subjects.split(/<hr\b[^>]*>/).map(toPlainText)
  }

  const write = async (template: TextSource | null, signature: TextSource | null | undefined) => {
    // A draft does not store which signature it contains.
    const signing = signature === undefined ? signatureIn(getValues('bodyHtml')) : filled(signature?.body)
    const [text, signed, subject] = await during(
      Promise.all([filled(template?.body), signing, filled(template?.subject)]),
    )
    const quoted = quotedIn(getValues('bodyHtml'))
    const bodyHtml = textWith(text, signed, !!quoted) + quoted
    return {
      template: text,
      bodyHtml,
      ...(subject && { subject: toPlainText(subject), subjectMarks: unfilledMarks(subject) }),
    }
  }
  const show = (text: FormValues) => {
    written.current = { ...written.current, ...text }
    for (const [name, value] of Object.entries(text)) set(name, value)
  }
  const keepSignature = (signature: TextSource | null) => {
    set('emailSignature', signature)
    if (signature) void lastSignature.set(toTemplateRef(signature))
    else void lastSignature.delete()
  }

  const applyTemplate = async (template: EmailTemplate | null) => {
    // A draft already has the files of its template.
    const hasFiles = !isCreateMode && template?.id === lastTemplate.value?.id
    if (template) {
      const [{ template: filledText, ...text }, knownSubjects] = await Promise.all([
        write(template, template.signature ?? getValues('emailSignature')),
        subjectsOfDraft(),
      ])
      // Asks only now, because the user can type until the new text is complete.
      if ((await hasText()) && !(await confirm(question(t)))) return
      // The subject only follows the template until the user writes their own.
      const isOwnSubject = !['', written.current.subject, ...knownSubjects].includes(getValues('subject')?.trim() ?? '')
      show(isOwnSubject ? { bodyHtml: text.bodyHtml } : text)
      templateText.current = filledText
      if (template.signature) keepSignature(template.signature)
    } else {
      set('bodyHtml', withoutTemplate(getValues('bodyHtml') ?? '', templateText.current))
      if (written.current.subject && getValues('subject') === written.current.subject) show({ subject: '' })
      templateText.current = ''
    }
    set('emailTemplate', template)
    // A template that came with the record is not the user's own choice, so it is not remembered.
    if (!given.template) void (template ? lastTemplate.set(toTemplateRef(template)) : lastTemplate.delete())
    if (!hasFiles) await takeTemplateFiles(template ?? {})
  }

  /** Adds the files of the template. Its text was inserted before the form opened. */
  const begin = async () => {
    if (isCreateMode && data.emailTemplate) await takeTemplateFiles(data.emailTemplate)
  }

  const applySignature = async (signature: TextSource | null) => {
    const [signed, inserted] = await during(Promise.all([filled(signature?.body), insertedSignature()]))
    const isUntouched = getValues('bodyHtml') === written.current.bodyHtml
    const bodyHtml = signedWith(getValues('bodyHtml') ?? '', signed, inserted)
    if (isUntouched) show({ bodyHtml })
    else set('bodyHtml', bodyHtml)
    keepSignature(signature)
  }

  /**
   * Fills the template again when the recipient changes, so that the salutation fits. In a text that the user has changed,
   * only the untouched lines follow.
   */
  const refill = async () => {
    const { emailTemplate, emailSignature } = getValues()
    const before = templateText.current
    if (!emailTemplate || !before) return
    const { template, bodyHtml, ...subject } = await write(emailTemplate, emailSignature)
    templateText.current = template
    if (getValues('subject') === written.current.subject) show(subject)
    if (getValues('bodyHtml') === written.current.bodyHtml) return show({ bodyHtml })
    editor.current?.change((text) => markNames(text, followRecipient(text, before, template)))
  }
  return { begin, applyTemplate, applySignature, refill }
}

const question = (t: ReturnType<typeof useT>) => ({
  title: t('ALERTS.CONFIRM'),
  description: t('ALERTS.TEMPLATE_APPLICATION'),
  confirmLabel: t('ALERTS.BTN_OK'),
  cancelLabel: t('ALERTS.BTN_ABORT'),
})
