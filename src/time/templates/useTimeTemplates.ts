import { SettingsCatalogue, type TimeTrackingTemplate } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { type TemplateCategory, withTemplate } from './categories.ts'

interface CategorySettings {
  show: boolean
  count: number
}
const standard: CategorySettings = { show: true, count: 8 }

/** The recent templates, and how many templates of each category are shown. */
export function useTimeTemplates() {
  const { value: lastTimeTemplates, set: setHistory } = useSetting(SettingsCatalogue.timeTrackHistory())
  const { value: categories, set: setCategories } = useSetting(SettingsCatalogue.timeTrackSettings())
  const settingsOf = (category: TemplateCategory) => categories[category] ?? standard
  return {
    lastTimeTemplates,
    saveTimeTemplate: (template: TimeTrackingTemplate) =>
      setHistory(withTemplate(lastTimeTemplates, template, settingsOf('last').count)),
    settingsOf,
    saveCategorySettings: (category: TemplateCategory, settings: CategorySettings) =>
      setCategories({ ...categories, [category]: settings }),
  }
}
