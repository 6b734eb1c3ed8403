import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { t } from '../../i18n/texts.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'

/** The template that was used last for this kind of mail. */
export const useLastTemplate = ({ params }: Pick<MaskConfig, 'params'>, mail?: FormValues) =>
  useSetting(SettingsCatalogue.lastUsedEmailTemplate({ use: useOf(params.mode, mail?.subject ?? '') }))

/** A draft shows only by its subject whether it is an answer. */
function useOf(mode: string | undefined, subject: string) {
  if (mode === 'forward' || subject.startsWith(`${t('MASK.WG')}: `)) return 'forward'
  return mode?.startsWith('reply') || subject.startsWith(`${t('MASK.AW')}: `) ? 'answer' : 'new'
}
