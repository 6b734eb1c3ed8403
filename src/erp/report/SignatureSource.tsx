import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { ReportChoice } from './ReportChoice.tsx'
import { nameSources, signatureName } from './signatureName.ts'

/** Chooses whose name is printed under the signature. */
export function SignatureSource({ document }: { document: AnyRecord }) {
  const t = useT()
  const { value, set } = useSetting(SettingsCatalogue.simpleReportSignatureConf())
  return (
    <div>
      <TitledDivider title={t('COMMON.SIGNATURE')} />
      <ReportChoice
        label={t('SIMPLE_REPORT.SIGNATURE_SOURCE.label')}
        items={nameSources.map((id) => {
          const person = signatureName(document, id)
          return { id, name: t(`SIMPLE_REPORT.SIGNATURE_SOURCE.${id}`) + (person && ` (${person})`) }
        })}
        value={value.nameSource}
        onChange={({ id }) => void set({ nameSource: id })}
      />
    </div>
  )
}
