import { useEffect, useId } from 'react'
import { trackEvent } from '../../../core/analytics.ts'
import { SettingsCatalogue as Catalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../../core/user.tsx'
import { useT } from '../../../i18n/texts.ts'
import { SettingsView } from '../../../masks/frame/SettingsView.tsx'
import shared from '../../../masks/frame/settings.module.css'
import { Checkbox } from '../../../ui/fields/Checkbox.tsx'
import { LabeledCheckbox } from '../../../ui/fields/LabeledCheckbox.tsx'
import { CollapsibleSection } from '../../../ui/look/CollapsibleSection.tsx'
import { useMayBookForOthers } from '../useBookForSeveral.ts'
import { type FieldColumn, linkedChanges } from './consequences.ts'
import { type Assignment, assignmentNames, assignments, useFieldSettings } from './fieldSettings.ts'
import css from './ProjectTimeSettingsPage.module.css'

/**
 * The settings for booking hours: the company's, which only the master user can change, and the user's own. Changes are
 * saved at once.
 */
export function ProjectTimeSettingsPage({ entryPoint }: { entryPoint: string }) {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  useEffect(() => trackEvent('OpenProjectTimeSettings', { entryPoint }), [entryPoint])
  return (
    <SettingsView
      isForMaster
      first="general"
      about={t('SETTINGS.PROJECT_TIME')}
      personal={<BehaviourSection />}
      general={
        <>
          <FieldsSection disabled={!isMaster} />
          <BillingSection disabled={!isMaster} />
          <CostsSection disabled={!isMaster} />
        </>
      }
    />
  )
}

interface SectionProps {
  disabled: boolean
}

function FieldsSection({ disabled }: SectionProps) {
  const t = useT()
  const settings = useFieldSettings()
  const change = (column: FieldColumn, field: Assignment, isOn: boolean) => {
    void settings[column][field].set(isOn)
    for (const [affected, others] of Object.entries(linkedChanges(column, field, isOn)))
      for (const [name, value] of Object.entries(others))
        void settings[affected as FieldColumn][name as Assignment].set(value)
  }
  return (
    <CollapsibleSection defaultOpen title={t('SETTINGS.PROJECT_TIME.FIELDS')}>
      <table className={shared.fields}>
        <thead>
          <tr>
            <th scope="col">Name</th>
            <th scope="col">{t('COMMON.DISPLAY')}</th>
            <th scope="col">{t('COMMON.MANDATORY_FIELD')}</th>
          </tr>
        </thead>
        <tbody>
          {assignmentNames
            .filter((field) => field !== 'position' || settings.shown.contract.value)
            .map((field) => (
              <tr key={field}>
                <th scope="row">{t(assignments[field].label)}</th>
                {columns.map(([column, label]) => (
                  <td key={column}>
                    <Checkbox
                      aria-label={`${t(assignments[field].label)}: ${t(label)}`}
                      checked={!!settings[column][field].value}
                      disabled={disabled || field === 'project'}
                      title={field === 'project' ? t('SETTINGS.PROJECT_TIME.PROJECT_NEEDED') : undefined}
                      onChange={({ target }) => change(column, field, target.checked)}
                    />
                  </td>
                ))}
              </tr>
            ))}
        </tbody>
      </table>
    </CollapsibleSection>
  )
}

const columns = [
  ['shown', 'COMMON.DISPLAY'],
  ['mandatory', 'COMMON.MANDATORY_FIELD'],
] as const

function BillingSection({ disabled }: SectionProps) {
  const t = useT()
  const name = useId()
  const always = useSetting(Catalogue.projectTimeTrackingMarkItemsAsDeductableAutomatically())
  const byActivity = useSetting(Catalogue.projectTimeTrackingDeductableByActivity())
  const withoutActivity = useSetting(Catalogue.projectTimeTrackingDeductableWithoutActivity())
  const allowsChanges = useSetting(Catalogue.projectTimeTrackingAllowEditForDeducableItems())
  const isBilled = !!always.value || !!byActivity.value
  const choose = (isAlways: boolean, isByActivity: boolean) => {
    void always.set(isAlways)
    void byActivity.set(isByActivity)
  }
  return (
    <CollapsibleSection defaultOpen title={t('SETTINGS.PROJECT_TIME.DEDUCTION')}>
      <LabeledCheckbox
        label={t('SETTINGS.PROJECT_TIME.MARK_ITEMS_AS_DEDUCTABLE_GENERAL')}
        disabled={disabled}
        checked={isBilled}
        onChange={() => {
          choose(!isBilled, false)
          void withoutActivity.set(false)
        }}
      />
      {isBilled && (
        <div className={css.inner}>
          <LabeledCheckbox
            control="radio"
            name={name}
            label={t('SETTINGS.PROJECT_TIME.MARK_ITEMS_AS_DEDUCTABLE')}
            disabled={disabled}
            checked={!!always.value}
            onChange={() => choose(true, false)}
          />
          <LabeledCheckbox
            control="radio"
            name={name}
            label={t('SETTINGS.PROJECT_TIME.DEDUCTABLE_BY_ACTIVITY')}
            disabled={disabled}
            checked={!!byActivity.value && !always.value}
            onChange={() => choose(false, true)}
          />
          {byActivity.value && (
            <div className={css.inner}>
              <LabeledCheckbox
                label={t('SETTINGS.PROJECT_TIME.MARK_ITEMS_AS_DEDUCTABLE_WITHOUT_ACTIVITY')}
                disabled={disabled}
                checked={!!withoutActivity.value}
                onChange={({ target }) => void withoutActivity.set(target.checked)}
              />
            </div>
          )}
        </div>
      )}
      <LabeledCheckbox
        label={t('SETTINGS.PROJECT_TIME.ALLOW_EDIT_DEDUCTED_ITEMS')}
        disabled={disabled}
        checked={!!allowsChanges.value}
        onChange={({ target }) => void allowsChanges.set(target.checked)}
      />
    </CollapsibleSection>
  )
}

function CostsSection({ disabled }: SectionProps) {
  const t = useT()
  const name = useId()
  const { value, set } = useSetting(Catalogue.projectTimeTrackingPriceOfCostCalculation())
  return (
    <CollapsibleSection defaultOpen title={t('SETTINGS.PROJECT_TIME.COSTS')}>
      {(['COST_PRICE_OF_ARTICLE', 'HOURLY_RATE_OF_COLLEGUE'] as const).map((rate) => {
        const isOfActivity = rate === 'COST_PRICE_OF_ARTICLE'
        return (
          <LabeledCheckbox
            key={rate}
            control="radio"
            name={name}
            label={t(`SETTINGS.PROJECT_TIME.${rate}`)}
            disabled={disabled}
            checked={!!value === isOfActivity}
            onChange={() => void set(isOfActivity)}
          />
        )
      })}
    </CollapsibleSection>
  )
}

function BehaviourSection() {
  const t = useT()
  const mayBookForOthers = useMayBookForOthers()
  const { value, set } = useSetting(Catalogue.createTimeTrackingForOthers())
  return (
    <CollapsibleSection defaultOpen title={t('COMMON.BEHAVIOUR')}>
      <LabeledCheckbox
        label={t('SETTINGS.PROJECT_TIME.CREATE_TIME_TRACKING_FOR_OTHERS')}
        disabled={!mayBookForOthers}
        title={mayBookForOthers ? undefined : t('RIGHTS.MISSING')}
        checked={mayBookForOthers && value}
        onChange={() => void set(!value)}
      />
    </CollapsibleSection>
  )
}
