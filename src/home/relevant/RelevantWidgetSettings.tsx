import { DEFAULT_RELEVANT_WIDGET_VIEW, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { entityName, useT } from '../../i18n/texts.ts'
import { SettingsView } from '../../masks/frame/SettingsView.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'

/** Selects the lines of the widget. Birthdays can be turned off for the whole company. */
export function RelevantWidgetSettings() {
  const t = useT()
  return (
    <SettingsView
      hideBreadcrumbs
      about={t('RELEVANT_WIDGET.TITLE')}
      personal={
        <CollapsibleSection defaultOpen title={t('RELEVENT.SETTINGS.SHOW')}>
          <PersonalChoices />
        </CollapsibleSection>
      }
      general={
        <CollapsibleSection defaultOpen title={t('RELEVENT.SETTINGS.SHOW')}>
          <BirthdaysForAll />
        </CollapsibleSection>
      }
    />
  )
}

function PersonalChoices() {
  const t = useT()
  const { value: shown, set } = useSetting(SettingsCatalogue.relevantWidgetVisibleViews())
  const isAllowed = useSetting(SettingsCatalogue.adminEnabledShowingBirthdays()).value
  const birthdays = useSetting(SettingsCatalogue.userEnabledShowingBirthdays())
  return (
    <>
      {DEFAULT_RELEVANT_WIDGET_VIEW.map((entity) => {
        const others = shown.filter((one) => one !== entity)
        return (
          <LabeledCheckbox
            key={entity}
            label={entityName(entity)}
            checked={shown.includes(entity)}
            onChange={({ target }) => void set(target.checked ? [entity, ...others] : others)}
          />
        )
      })}
      {isAllowed && (
        <LabeledCheckbox
          label={t('COMMON.BIRTHDAY_PLURAL')}
          checked={birthdays.value}
          onChange={({ target }) => void birthdays.set(target.checked)}
        />
      )}
    </>
  )
}

function BirthdaysForAll() {
  const t = useT()
  const { value, set } = useSetting(SettingsCatalogue.adminEnabledShowingBirthdays())
  return (
    <Tooltip title={t(value ? 'RELEVANT.BIRTHDAYS.ENABLED' : 'RELEVANT.BIRTHDAYS.DISABLED')} activateForDisabled>
      <LabeledCheckbox
        label={t('COMMON.BIRTHDAY_PLURAL')}
        checked={value}
        disabled={!useUser()?.isMaster}
        onChange={({ target }) => void set(target.checked)}
      />
    </Tooltip>
  )
}
