import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import type { MaskConfig } from '../../masks/mask.tsx'

/** The template that was used last for this kind of document. */
export const lastTemplate = ({ entity, entityVariant }: Pick<MaskConfig, 'entity' | 'entityVariant'>) =>
  SettingsCatalogue.lastUsedDocTemplate({ entity: entity!, docType: entityVariant || 'genericdoc' })
