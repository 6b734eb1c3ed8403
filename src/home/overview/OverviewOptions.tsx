import { useId } from 'react'
import { PersonFilterType, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import css from './OverviewWidget.module.css'

const units = { day: 'COMMON.DAY', week: 'COMMON.WEEK', month: 'COMMON.MONTH' } as const
const people = {
  [PersonFilterType.me]: 'COMMON.ME',
  [PersonFilterType.department]: 'COMMON.MY_TEAM',
  [PersonFilterType.all]: 'COMMON.ALL',
} as const

interface Props {
  /** Called after a new unit was chosen, which resets the period to the current one. */
  onChooseUnit: () => void
  onChooseKinds: () => void
}

/** A menu with the length of the period, the users and the kinds of records. */
export function OverviewOptions({ onChooseUnit, onChooseKinds }: Props) {
  const t = useT()
  const unit = useSetting(SettingsCatalogue.overviewTimeUnitConfig())
  const whose = useSetting(SettingsCatalogue.overviewPersonFilterConfig())
  return (
    <div className={css.options}>
      <Choice
        title="COMMON.TIME_UNIT"
        options={units}
        value={unit.value}
        onChange={(value) => {
          void unit.set(value)
          onChooseUnit()
        }}
      />
      <Choice
        title="COMMON.PERSON_FILTER"
        options={people}
        value={whose.value}
        onChange={(value) => void whose.set(value)}
      />
      <TitledDivider title={t('COMMON.MORE_OPTIONS')} />
      <BaseActionButton title={t('COMMON.CONFIGURE_FIELDS')} alignment="left" onClick={onChooseKinds} />
    </div>
  )
}

interface ChoiceProps<Value extends string> {
  title: TextKey
  options: Record<Value, TextKey>
  value: string
  onChange: (value: Value) => void
}

function Choice<Value extends string>({ title, options, value, onChange }: ChoiceProps<Value>) {
  const t = useT()
  const name = useId()
  return (
    <>
      <TitledDivider title={t(title)} />
      {(Object.keys(options) as Value[]).map((option) => (
        <LabeledCheckbox
          key={option}
          control="radio"
          name={name}
          label={t(options[option])}
          checked={value === option}
          onChange={() => onChange(option)}
        />
      ))}
    </>
  )
}
