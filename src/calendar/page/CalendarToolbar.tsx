import { DateTime } from 'luxon'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { MenuSelectButton } from '../../ui/buttons/MenuSelectButton.tsx'
import { PeriodSwitcher } from '../../ui/fields/PeriodSwitcher.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import css from './CalendarToolbar.module.css'
import { useCalendar } from './calendarContext.ts'
import { unitOf } from './shownDays.ts'
import { useGroupModeOptions, useRangeOptions } from './viewOptions.tsx'

/** Selects the period and the layout of the calendar. */
export function CalendarToolbar({ isAgendaExpanded }: { isAgendaExpanded: boolean }) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const { view, change } = useCalendar()
  const ranges = useRangeOptions()
  const groupModes = useGroupModeOptions()
  return (
    <div className={css.toolbar}>
      <PeriodSwitcher
        className={css.period}
        initialTime={DateTime.fromISO(view.date)}
        timeUnit={unitOf(view.range, isAgendaExpanded)}
        // An agenda lists one day of its week or month: today after a click on "today".
        onChange={(start, _end, day = start) => change({ date: (view.range === 'agenda' ? day : start).toISODate()! })}
      />
      {isWide && (
        <>
          <TabRow
            isSmall
            aria-label={t('CALENDAR.TIMERANGE.TITLE')}
            items={ranges}
            value={view.range}
            onChange={(range) => change({ range })}
          />
          <MenuSelectButton
            label={t('CALENDAR.VIEWMODE.TITLE')}
            value={view.groupMode}
            options={groupModes}
            onChange={(groupMode) => change({ groupMode })}
          />
        </>
      )}
    </div>
  )
}
