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
  /** The view cannot be deleted. */
  readOnly?: boolean
}

export function useSavedViews() {
  const { value: views, set } = useSetting(SettingsCatalogue.calendarViews())
  const { view, change } = useCalendar()
  return {
    views: views as readonly SavedCalendarView[],
    /** The saved view with the currently shown users. Other options can differ. */
    active: views.find(({ params: { userIds } }) => hasSameMembers(userIds, view.userIds)),
    /** Shows a saved view, starting today. */
    select: ({ params }: SavedCalendarView) => change(viewOf(params)),
    /** Replaces a view with the same name. */
    create: (name: string) => set(withView(views, { id: randomUuid(), name, params: paramsOf(view) })),
    remove: ({ id }: SavedCalendarView) => set(views.filter((one) => one.id !== id)),
  }
}

const hasSameMembers = (ids: readonly number[], others: readonly number[]) =>
  ids.length === others.length && ids.every((id) => others.includes(id))

export const withView = (views: readonly SavedCalendarView[], added: SavedCalendarView) =>
  sortedByName([...views.filter(({ name }) => name !== added.name), added], ({ name }) => name)
