import { RotateCcw } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import button from '../../ui/buttons/button.module.css'
import text from '../../ui/look/text.module.css'
import css from './AppearanceSettings.module.css'

/** Resets the home page to its default. */
export function HomeScreenSettings() {
  const t = useT()
  const { value, set } = useSetting(SettingsCatalogue.homeWidgetLayouts())
  const { defaultValue } = SettingsCatalogue.homeWidgetLayouts()
  return (
    <div className={css.settings}>
      <section>
        <h2 className={text.heading4}>{t('COMMON.HOME_WIDGETS')}</h2>
        <p className={text.muted}>{t('HOME_WIDGETS.ARRANGED_THERE')}</p>
        <button
          type="button"
          className={button.text}
          disabled={isEqual(value, defaultValue)}
          onClick={() => void set(defaultValue)}
        >
          <RotateCcw size={20} aria-hidden />
          {t('HOME_WIDGETS.RESET')}
        </button>
      </section>
    </div>
  )
}
