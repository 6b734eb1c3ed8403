import { useEffect } from 'react'
import { useFormContext } from 'react-hook-form'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import { PickerField } from '../../masks/PickerField.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { WordTemplatePicker } from '../../pickers/WordTemplatePicker.tsx'
import text from '../../ui/text.module.css'
import { lastTemplate } from './lastTemplate.ts'

const templateFields = { id: null, body: null, fileInfos: { previewMimeType: null, previewUrl: null } } as const

/** From which template the server makes the file. The one that was used last is proposed. */
export function TemplateField() {
  const t = useT()
  const mask = useMask()
  const entity = mask.entity === 'letter' ? 'letter' : 'document'
  const last = useSetting(lastTemplate(mask))
  const { getValues, setValue } = useFormContext()
  const { data, pending } = useDataProvider(
    {
      untyped: true,
      entity: entity === 'letter' ? 'wordLetterTemplate' : 'wordDocumentTemplate',
      data: templateFields,
      filter: [{ id: { $eq: last.value ?? 0 } }],
    },
    !last.value,
  )
  const proposed: AnyRecord | null = data[0] ?? null
  const isKnown = !last.value || !pending
  useEffect(() => {
    if (isKnown && getValues('basedOnTemplate') === undefined) setValue('basedOnTemplate', proposed)
  }, [isKnown, proposed, getValues, setValue])
  return (
    <>
      <PickerField
        name="basedOnTemplate"
        label={entity === 'letter' ? 'COMMON.WORDLETTERTEMPLATE' : 'COMMON.WORDDOCUMENTTEMPLATE'}
        picker={
          <WordTemplatePicker
            entity={entity}
            prefilter={entity === 'document' ? [{ documentClass: { $eq: mask.entityVariant || null } }] : undefined}
          />
        }
        footer={
          entity === 'letter' ? (
            <PickerFooter
              entity="wordLetterTemplate"
              data={templateFields}
              prefilter={[{ serialLetter: { $ne: true } }]}
            />
          ) : undefined
        }
        text={(template) => template?.body}
        fromItem={(template) => {
          void last.set(template.id)
          return template
        }}
        empty={null}
      />
      <p className={text.muted}>{t('MASK.WORD_TEMPLATE_DESCRIPTION')}</p>
    </>
  )
}
