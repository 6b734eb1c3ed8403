import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING } from '../../masks/record/form.ts'
import { templateFields } from '../../pickers/WordTemplatePicker.tsx'

/** The setting with the last template for this kind of document. */
export const lastTemplate = ({ entity, entityVariant }: Pick<MaskConfig, 'entity' | 'entityVariant'>) =>
  SettingsCatalogue.lastUsedDocTemplate({ entity: entity!, docType: entityVariant || 'genericdoc' })

/** Loads the last template; null if there is none. */
export function useLastTemplate(mask: MaskConfig, { skip }: { skip: boolean }) {
  const id = useSetting(lastTemplate(mask)).value?.id
  const { data, pending } = useDataProvider({
    untyped: true,
    entity: mask.entity === 'letter' ? 'wordLetterTemplate' : 'wordDocumentTemplate',
    data: templateFields,
    filter: [{ id: { $eq: id } }],
    skip: skip || !id,
  })
  return pending ? COMING : (data[0] ?? null)
}
