import { type CalendarViewParams, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { sortedByName } from '../../i18n/sorting.ts'
import { randomUuid } from '../../lib/text.ts'
import { paramsOf, viewOf } from './calendarAddress.ts'
import { useCalendar } from './calendarContext.ts'

interface SavedCalendarView {
  id: string
  name: string
  params: CalendarViewParams
  /** Cannot be deleted. */
  readOnly?: boolean
}

/** The selections of people that the user has given a name. */
export function useSavedViews() {
  const { value: views, set } = useSetting(SettingsCatalogue.calendarViews())
  const { view, change } = useCalendar()
  return {
    views: views as readonly SavedCalendarView[],
    /** The one whose people are shown, whatever else is. */
    active: views.find(({ params: { userIds } }) => hasSameMembers(userIds, view.userIds)),
    /** Shows it from today on. */
    select: ({ params }: SavedCalendarView) => change(viewOf(params)),
    /** In the place of one with the same name. */
    create: (name: string) => set(withView(views, { id: randomUuid(), name, params: paramsOf(view) })),
    remove: ({ id }: SavedCalendarView) => set(views.filter((one) => one.id !== id)),
  }
}

const hasSameMembers = (ids: readonly number[], others: readonly number[]) =>
  ids.length === others.length && ids.every((id) => others.includes(id))

export const withView = (views: readonly SavedCalendarView[], added: SavedCalendarView) =>
  sortedByName([...views.filter(({ name }) => name !== added.name), added], ({ name }) => name)
