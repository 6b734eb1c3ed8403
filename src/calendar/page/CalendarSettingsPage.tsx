import { DateTime } from 'luxon'
import { type ReactNode, useEffect, useId } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import type { SettingDescriptor } from '../../core/settings/descriptor.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useWorkDayHours } from '../../core/settings/workDayHours.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { SettingsView } from '../../masks/frame/SettingsView.tsx'
import shared from '../../masks/frame/settings.module.css'
import { Checkbox } from '../../ui/fields/Checkbox.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { TimeInput } from '../../ui/fields/TimeInput.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import css from './CalendarSettingsPage.module.css'
import { useUserAppearance } from './calendarSettings.ts'

/** The settings of the calendar's appearance. Changes apply immediately. */
export function CalendarSettingsPage({ entryPoint }: { entryPoint: string }) {
  const t = useT()
  useEffect(() => trackEvent('OpenCalendarSettings', { entryPoint }), [entryPoint])
  return (
    <SettingsView
      about={t('SETTINGS.CALENDAR.HEADER_SUB_TITLE')}
      personal={
        <>
          <FieldsSection title="SETTINGS.CALENDAR.FIELDS_IN_APPOINTMENT" fields={cardFields} />
          <FieldsSection
            title="SETTINGS.CALENDAR.FIELDS_IN_TOOLTIP"
            fields={tooltipFields}
            headerBar={<TooltipSwitch />}
          />
          <WorkDaySection />
          <ChoiceSection
            title="SETTINGS.CALENDAR.APPOINTMENT_COLORS"
            setting={useSetting(SettingsCatalogue.calendarAppointmentCardColorBy())}
            options={{
              AppointmentStatus: 'SETTINGS.CALENDAR.COLORS_BY_APPOINTMENT_STATUS',
              User: 'SETTINGS.CALENDAR.COLORS_BY_USER',
            }}
          />
          <ChoiceSection
            title="SETTINGS.CALENDAR.USER_APPEARANCE.LABEL"
            setting={useUserAppearance()}
            options={{
              Initials: 'SETTINGS.CALENDAR.USER_APPEARANCE.INITIALS',
              Avatar: 'SETTINGS.CALENDAR.USER_APPEARANCE.AVATAR',
            }}
          />
        </>
      }
      general={
        <SettingBox
          label={t('SETTINGS.CALENDAR.DRAG_AND_DROP')}
          descriptor={SettingsCatalogue.calendarDragAndDropAppointments()}
        />
      }
    />
  )
}

/** The details on a card. Those without a setting are always shown. */
type Fields = readonly [label: TextKey, descriptor?: SettingDescriptor<boolean>][]

const cardFields: Fields = [
  ['COMMON.TITLE'],
  ['COMMON.DURATION'],
  ['COMMON.CUSTOMER', SettingsCatalogue.calendarAppointmentCardShowBusinesspartner()],
  ['COMMON.PROJECT', SettingsCatalogue.calendarAppointmentCardShowProject()],
]
const tooltipFields: Fields = [
  ['COMMON.TITLE'],
  ['COMMON.DURATION'],
  ['COMMON.CUSTOMER', SettingsCatalogue.calendarAppointmentTooltipShowBusinesspartner()],
  ['COMMON.PROJECT', SettingsCatalogue.calendarAppointmentTooltipShowProject()],
  ['COMMON.NOTE', SettingsCatalogue.calendarAppointmentTooltipShowNote()],
]

function FieldsSection({ title, fields, headerBar }: { title: TextKey; fields: Fields; headerBar?: ReactNode }) {
  const t = useT()
  return (
    <CollapsibleSection defaultOpen title={t(title)} headerBar={headerBar}>
      <table className={shared.fields}>
        <thead>
          <tr>
            <th scope="col">Name</th>
            <th scope="col">{t('COMMON.DISPLAY')}</th>
          </tr>
        </thead>
        <tbody>
          {fields.map(([label, descriptor]) => (
            <tr key={label} data-fixed={!descriptor || undefined}>
              <th scope="row">{descriptor ? t(label) : `${t(label)} (${t('SETTINGS.CALENDAR.ALWAYS_VISIBLE')})`}</th>
              <td>
                {descriptor ? (
                  <SettingBox name={t(label)} descriptor={descriptor} />
                ) : (
                  <Checkbox checked disabled aria-label={t(label)} />
                )}
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </CollapsibleSection>
  )
}

interface SettingBoxProps {
  descriptor: SettingDescriptor<boolean>
  label?: string
  /** For screen readers, if the label is elsewhere. */
  name?: string
}

function SettingBox({ descriptor, label, name }: SettingBoxProps) {
  const { value, set } = useSetting(descriptor)
  const box = { checked: value, onChange: () => void set(!value) }
  return label ? <LabeledCheckbox label={label} {...box} /> : <Checkbox aria-label={name} {...box} />
}

function TooltipSwitch() {
  const t = useT()
  return (
    <SettingBox
      label={t('SETTINGS.CALENDAR.SHOW_TOOLTIP')}
      descriptor={SettingsCatalogue.calendarAppointmentShowTooltip()}
    />
  )
}

function WorkDaySection() {
  const t = useT()
  const { workDayStart, workDayEnd } = useWorkDayHours()
  const start = useSetting(SettingsCatalogue.calendarWorkDayStart())
  const end = useSetting(SettingsCatalogue.calendarWorkDayEnd())
  const field = (label: TextKey, value: string, setting: typeof start) => (
    <TimeInput
      label={t(label)}
      value={value}
      placeholder="hh:mm"
      onChange={({ target }) => {
        const time = DateTime.fromFormat(String(target.value), 'HH:mm')
        if (time.isValid) void setting.set(time.toISO())
      }}
    />
  )
  return (
    <CollapsibleSection defaultOpen title={t('SETTINGS.CALENDAR.TIMELINE')}>
      <p className={css.label}>{t('SETTINGS.CALENDAR.WORKTIME_DURATION')}</p>
      <div className={css.times}>
        {field('COMMON.STARTDATE', workDayStart, start)}
        {field('COMMON.END', workDayEnd, end)}
      </div>
    </CollapsibleSection>
  )
}

interface ChoiceProps<Value extends string> {
  title: TextKey
  setting: { value: Value; set: (value: Value) => unknown }
  options: Record<Value, TextKey>
}

function ChoiceSection<Value extends string>({ title, setting, options }: ChoiceProps<Value>) {
  const t = useT()
  const name = useId()
  return (
    <CollapsibleSection defaultOpen title={t(title)}>
      {(Object.keys(options) as Value[]).map((value) => (
        <LabeledCheckbox
          key={value}
          control="radio"
          name={name}
          label={t(options[value])}
          checked={setting.value === value}
          onChange={() => void setting.set(value)}
        />
      ))}
    </CollapsibleSection>
  )
}
