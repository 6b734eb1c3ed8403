import { DateTime } from 'luxon'
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'
import { type CalendarViewParams, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { useMidnight } from '../../lib/useToday.ts'

export const ranges = ['agenda', 'day', 'week-5', 'week-7', 'month'] as const
export type CalendarRange = (typeof ranges)[number]
export const groupModes = ['grouped', 'horizontal', 'vertical'] as const
export type GroupMode = (typeof groupModes)[number]

export interface CalendarView {
  /** The ids of users and resources. */
  userIds: readonly number[]
  /** Limits the view to these users. An empty list means no limit. */
  focusedUserIds: readonly number[]
  /** A date: 2026-03-29. */
  date: string
  range: CalendarRange
  groupMode: GroupMode
  /** An empty list means all, -1 none. 0 includes appointments without a state. */
  appointmentStates: readonly number[]
}

/** The stored last view. Phones have their own. */
export function useLastView() {
  const isPhone = !useIsScreenFrom('md')
  const last = useSetting(
    isPhone ? SettingsCatalogue.calendarLastViewParamsPhone() : SettingsCatalogue.calendarLastViewParams(),
  )
  return { last, isPhone }
}

/**
 * The view of the calendar, which is stored in the address alone. An empty address shows the last view, on phones at
 * first an agenda.
 */
export function useCalendarAddress() {
  const [query, setQuery] = useSearchParams()
  const { last, isPhone } = useLastView()
  const me = useUser()?.benutzerCode
  const { usersById } = useUsersContext()
  const isEmpty = !query.size
  const lastParams = isEmpty ? last.value : null
  const view = useMemo(() => {
    const wanted = isEmpty
      ? viewOf(lastParams ?? { userIds: me ? [me] : [], range: isPhone ? 'agenda' : undefined })
      : parseCalendarSearchParams(query)
    const isKnown = (id: number) => !usersById.size || usersById.has(id)
    const userIds = wanted.userIds.filter(isKnown)
    return { ...wanted, userIds, focusedUserIds: wanted.focusedUserIds.filter((id) => userIds.includes(id)) }
  }, [query, isEmpty, lastParams, isPhone, me, usersById])

  // Adds missing values to the address and corrects invalid ones.
  const text = toCalendarSearchParams(view).toString()
  useEffect(() => {
    if (text !== query.toString()) setQuery(text, { replace: true })
  }, [text, query, setQuery])

  const params = paramsOf(view)
  const remember = useEffectEvent(() => {
    // Until the users have loaded, the view can contain ids that do not exist.
    if (usersById.size && !isEqual(params, last.value)) void last.set(params)
  })
  const remembered = JSON.stringify([params, !!usersById.size])
  // biome-ignore lint/correctness/useExhaustiveDependencies: changes of the setting in other tabs must not trigger it
  useEffect(() => remember(), [remembered])

  const [choices, setChoices] = useState(0)
  const change = useCallback(
    (changes: Partial<CalendarView>) => {
      if (changes.date) setChoices((count) => count + 1)
      setQuery((before) => toCalendarSearchParams(changed(parseCalendarSearchParams(before), changes)), {
        replace: true,
        // Otherwise the router updates in a transition, and React draws the calendar in small steps.
        flushSync: true,
      })
    },
    [setQuery],
  )
  // A calendar that is left open on today must not show yesterday.
  useMidnight((yesterday, today) => {
    if (view.date === yesterday) setQuery(toCalendarSearchParams({ ...view, date: today }), { replace: true })
  })
  return { view, change, choices }
}

/** Applies changes and resolves conflicts: an agenda has no rows or columns, and a day has no rows. */
export function changed(view: CalendarView, changes: Partial<CalendarView>): CalendarView {
  const next = { ...view, ...changes }
  if (next.range === 'agenda') return { ...next, groupMode: 'grouped' }
  return next.range === 'day' && next.groupMode === 'vertical' ? { ...next, range: 'week-5' } : next
}

/** The part of a view that is saved. The date is not, because a saved view always starts today. */
export const paramsOf = ({ date: _, ...view }: CalendarView): CalendarViewParams => ({
  userIds: sorted(view.userIds),
  focusedUserIds: sorted(view.focusedUserIds),
  appointmentStates: sorted(view.appointmentStates),
  range: view.range,
  groupMode: view.groupMode,
})
const sorted = (ids: readonly number[]) => ids.toSorted((one, other) => one - other)

/** Restores a saved view with today's date. Older views lack some fields. */
export const viewOf = (params: Partial<CalendarViewParams>): CalendarView =>
  changed(
    {
      userIds: params.userIds ?? [],
      focusedUserIds: params.focusedUserIds ?? [],
      date: DateTime.now().toISODate(),
      range: oneOf(ranges, params.range, 'week-5'),
      groupMode: oneOf(groupModes, params.groupMode, 'grouped'),
      appointmentStates: params.appointmentStates ?? [],
    },
    {},
  )

export const toCalendarSearchParams = (view: CalendarView) =>
  new URLSearchParams({
    users: written(view.userIds),
    'focused-users': written(view.focusedUserIds),
    date: view.date,
    view: view.range,
    'display-mode': view.groupMode,
    categories: written(view.appointmentStates),
  })
const written = (ids: readonly number[]) => ids.map(String).toSorted().join()

export function parseCalendarSearchParams(query: URLSearchParams): CalendarView {
  const ids = (name: string) => {
    const written = (query.get(name) ?? '').split(',').filter((id) => id.trim() && Number.isFinite(Number(id)))
    return [...new Set(written.map(Number))]
  }
  const date = DateTime.fromISO(query.get('date') ?? '')
  const view = viewOf({
    userIds: ids('users'),
    focusedUserIds: ids('focused-users'),
    range: query.get('view') ?? undefined,
    groupMode: query.get('display-mode') ?? undefined,
    appointmentStates: ids('categories'),
  })
  return date.isValid ? { ...view, date: date.toISODate() } : view
}

const oneOf = <T extends string>(values: readonly T[], wanted: string | undefined, standard: T) =>
  values.find((value) => value === wanted) ?? standard
