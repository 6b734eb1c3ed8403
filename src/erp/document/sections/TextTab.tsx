import { SettingsCatalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { textBuildingBlocks } from '../../../ui/richText/TextBuildingBlocks.tsx'
import { tradeDocumentFields } from './sectionFields.ts'

const { Field, TextEditorField } = tradeDocumentFields
const tools = [textBuildingBlocks]

/** The texts above and below the positions. */
const paperTexts = { rtfHeadText: 'MASK.HEADER_TEXT', rtfFooterText: 'MASK.CLOSING_TEXT' } as const
export type PaperText = keyof typeof paperTexts

export const TextTab = () => (
  <>
    <FormSection title={paperTexts.rtfHeadText}>
      <PaperTextField name="rtfHeadText" />
    </FormSection>
    <FormSection title={paperTexts.rtfFooterText}>
      <PaperTextField name="rtfFooterText" />
    </FormSection>
  </>
)

/** A rich text editor or a plain text field, depending on the company's setting. */
export function PaperTextField({ name, autoFocus }: { name: PaperText; autoFocus?: boolean }) {
  const hasFormats = useSetting(SettingsCatalogue.rtfTextsInERP()).value
  const label = paperTexts[name]
  return hasFormats ? (
    <TextEditorField
      name={name}
      label={label}
      autoFocus={autoFocus}
      hidesLabel
      rtf
      isPlainAtRest
      maxRows={15}
      tools={tools}
    />
  ) : (
    <Field name={name} label={label} autoFocus={autoFocus} layout="full" multiline minRows={6} />
  )
}
