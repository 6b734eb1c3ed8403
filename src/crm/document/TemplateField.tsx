import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { PickerField } from '../../masks/fields/PickerField.tsx'
import { useMask } from '../../masks/mask.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { templateFields, WordTemplatePicker } from '../../pickers/WordTemplatePicker.tsx'
import text from '../../ui/look/text.module.css'
import { lastTemplate } from './lastTemplate.ts'

/** The template from which the server creates the file. */
export function TemplateField() {
  const t = useT()
  const mask = useMask()
  const entity = mask.entity === 'letter' ? 'letter' : 'document'
  const last = useSetting(lastTemplate(mask))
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
          const { id, body, fileInfos } = template
          void last.set({ id, body, fileInfos })
          return template
        }}
        empty={null}
      />
      <p className={text.muted}>{t('MASK.WORD_TEMPLATE_DESCRIPTION')}</p>
    </>
  )
}
