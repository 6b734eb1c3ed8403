/*
 * Offers the settings, the grouping, the period and the kinds of appointments in one menu. The two
 * view choices share one list of buttons and change the calendar view, while the kinds have their
 * own hook and boxes.
 */
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { MenuSelectOption } from '../../ui/buttons/MenuSelectButton.tsx'
import { SelectionBoxes } from '../../ui/lists/SelectionFilterFooter.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useAppointmentStateFilter } from './appointmentStates.ts'
import css from './CalendarOptionsMenu.module.css'
import { CalendarSettingsPage } from './CalendarSettingsPage.tsx'
import { useCalendar } from './calendarContext.ts'
import { useGroupModeOptions, useRangeOptions } from './viewOptions.tsx'

/** The options of the calendar as a menu for phones. Choosing a view closes it, because it covers the calendar. */
export function CalendarOptionsMenu() {
  const t = useT()
  const openOverlay = useOpenOverlay()
  const { view, change } = useCalendar()
  const { close } = useStackPlace()
  // Closes the menu after the change. Only the grouping and the period go through here: the kinds
  // of appointments leave the menu open, so that several can be switched in a row.
  const choose = (changes: Parameters<typeof change>[0]) => {
    change(changes)
    void close()
  }
  return (
    <div className={css.menu}>
      <TitledDivider title={t('COMMON.GENERAL')} horizontalPadding />
      <button
        type="button"
        onClick={() => openOverlay({ width: 'settings', view: <CalendarSettingsPage entryPoint="Calendar" /> })}
      >
        <SettingsIcon size={20} />
        {t('COMMON.SETTINGS')}
      </button>
      <TitledDivider title={t('CALENDAR.VIEWMODE.TITLE')} horizontalPadding />
      <Choices options={useGroupModeOptions()} value={view.groupMode} onChange={(groupMode) => choose({ groupMode })} />
      <TitledDivider title={t('CALENDAR.TIMERANGE.TITLE')} horizontalPadding />
      <Choices options={useRangeOptions()} value={view.range} onChange={(range) => choose({ range })} />
      <TitledDivider title={t('COMMON.APPOINTMENTTYPES')} horizontalPadding />
      <div className={css.states}>
        <SelectionBoxes {...useAppointmentStateFilter()} />
      </div>
    </div>
  )
}

/**
 * The type of the ids ties the three together, so a list of periods cannot be given a handler for
 * groupings.
 */
interface ChoicesProps<Id extends string> {
  options: readonly MenuSelectOption<Id>[]
  value: Id
  onChange: (id: Id) => void
}

/**
 * An option with an objection stays visible but cannot be chosen, and the objection becomes its
 * title. The current option is marked as pressed and can still be clicked, which closes the menu
 * without another choice.
 */
const Choices = <Id extends string>({ options, value, onChange }: ChoicesProps<Id>): ReactNode =>
  options.map(({ id, name, icon, objection }) => (
    <button
      key={id}
      type="button"
      aria-pressed={id === value}
      disabled={!!objection}
      title={objection}
      onClick={() => onChange(id)}
    >
      {icon}
      {name}
    </button>
  ))
