import { SettingsCatalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import type { TextKey } from '../../../i18n/texts.ts'
import { FormSection } from '../../../masks/FormSection.tsx'
import { textBuildingBlocks } from '../../../ui/richText/TextBuildingBlocks.tsx'
import { documentFields } from './fields.ts'

const { Field, TextEditorField } = documentFields
const tools = [textBuildingBlocks]

/** What stands on the paper above and below the positions. */
export const TextTab = () => (
  <>
    <PaperText name="rtfHeadText" label="MASK.HEADER_TEXT" />
    <PaperText name="rtfFooterText" label="MASK.CLOSING_TEXT" />
  </>
)

function PaperText({ name, label }: { name: 'rtfHeadText' | 'rtfFooterText'; label: TextKey }) {
  const hasFormats = useSetting(SettingsCatalogue.rtfTextsInERP()).value
  return (
    <FormSection title={label}>
      {hasFormats ? (
        <TextEditorField name={name} label={label} rtf maxRows={15} tools={tools} />
      ) : (
        <Field name={name} label={label} layout="full" multiline minRows={6} />
      )}
    </FormSection>
  )
}
