import { useT } from '../../i18n/texts.ts'
import type { MenuSelectOption } from '../../ui/buttons/MenuSelectButton.tsx'
import { type CalendarRange, type GroupMode, groupModes, ranges } from './calendarAddress.ts'
import { useCalendar } from './calendarContext.ts'
import { groupModeIcons, rangeIcons } from './icons.tsx'

const rangeNames = {
  agenda: 'COMMON.AGENDA',
  day: 'COMMON.DAY',
  'week-5': 'COMMON.WEEK-5',
  'week-7': 'COMMON.WEEK-7',
  month: 'COMMON.MONTH',
} as const
const groupModeNames = {
  grouped: 'CALENDAR.VIEWMODE.GROUPED',
  horizontal: 'CALENDAR.VIEWMODE.HORIZONTAL',
  vertical: 'CALENDAR.VIEWMODE.VERTICAL',
} as const

/** The available periods. A single day has no layout with rows. */
export function useRangeOptions(): MenuSelectOption<CalendarRange>[] {
  const t = useT()
  const { groupMode } = useCalendar().view
  return ranges
    .filter((range) => range !== 'day' || groupMode !== 'vertical')
    .map((id) => {
      const Icon = rangeIcons[id]
      return { id, name: t(rangeNames[id]), icon: <Icon size={20} /> }
    })
}

/** The available layouts. An agenda shows all users together. */
export function useGroupModeOptions(): MenuSelectOption<GroupMode>[] {
  const t = useT()
  const { range } = useCalendar().view
  return groupModes.map((id) => {
    const Icon = groupModeIcons[id]
    return {
      id,
      name: t(groupModeNames[id]),
      icon: <Icon size={20} />,
      objection: range === 'agenda' && id !== 'grouped' ? t('CALENDAR.VIEWMODE.AGENDA_IS_GROUPED') : undefined,
    }
  })
}
