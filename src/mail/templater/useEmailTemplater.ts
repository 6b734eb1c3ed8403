import { useFormContext } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import type { EmailTemplate } from '../../masks/email/useEmailTemplates.ts'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/values.ts'
import { useDialogs } from '../../ui/dialogs.tsx'
import { readParams } from '../form/params.ts'
import { useTemplateFiles } from '../form/useFiles.ts'
import { useWriting } from '../form/writing.tsx'
import { signedWith, type TextSource, textWith, toPlainText, useFillTextmarks } from './emailText.ts'
import { toTemplateVariables } from './processTemplate.ts'

const toTemplateRef = ({ id, name, __typename }: FormValues) => ({ id, name, __typename })

/** Writes a mail anew from a template, or under another signature. */
export function useEmailTemplater() {
  const t = useT()
  const { confirm } = useDialogs()
  const { data = {}, params } = useMask()
  const { getValues, setValue } = useFormContext()
  const { during } = useWriting()
  const fill = useFillTextmarks()
  const takeTemplateFiles = useTemplateFiles()
  const lastTemplate = useSetting(SettingsCatalogue.lastUsedEmailTemplate())
  const lastSignature = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  /** A template that came with the record says nothing about what the user likes to write with. */
  const isGiven = !!readParams(params).template

  const set = (name: string, value: unknown) => setValue(name, value, { shouldDirty: true, shouldValidate: true })
  const filled = (html: string | null | undefined) =>
    fill(html, toTemplateVariables(getValues(), readParams(params).variables))

  const keepSignature = (signature: TextSource | null) => {
    set('emailSignature', signature)
    if (signature) void lastSignature.set(toTemplateRef(signature))
    else void lastSignature.delete()
  }

  const applyTemplate = async (template: EmailTemplate | null) => {
    if (!template) {
      set('emailTemplate', null)
      if (!isGiven) void lastTemplate.delete()
      return
    }
    if (hasText(getValues('bodyHtml')) && !(await confirm(question(t)))) return
    const signature: TextSource | null = template.signature ?? getValues('emailSignature')
    const [text, signed, subject] = await during(
      Promise.all([filled(template.body), filled(signature?.body), filled(template.subject)]),
    )
    set('emailTemplate', template)
    set('bodyHtml', textWith(text, signed) + (data.quote ?? ''))
    if (subject) set('subject', toPlainText(subject))
    if (template.signature) keepSignature(template.signature)
    if (!isGiven) void lastTemplate.set(toTemplateRef(template))
    await takeTemplateFiles(template)
  }

  const applySignature = async (signature: TextSource | null) => {
    const signed = await during(filled(signature?.body))
    keepSignature(signature)
    set('bodyHtml', signedWith(getValues('bodyHtml') ?? '', signed))
  }
  return { applyTemplate, applySignature }
}

/** Whether something would be lost with the text; a signature alone is written again. */
function hasText(html: string | null | undefined) {
  const { body } = new DOMParser().parseFromString(html ?? '', 'text/html')
  body.querySelector('.signature')?.remove()
  return !!body.textContent.trim() || !!body.querySelector('img')
}

const question = (t: ReturnType<typeof useT>) => ({
  title: t('ALERTS.CONFIRM'),
  description: t('ALERTS.TEMPLATE_APPLICATION'),
  confirmLabel: t('ALERTS.BTN_OK'),
  cancelLabel: t('ALERTS.BTN_ABORT'),
})
