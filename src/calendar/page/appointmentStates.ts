/*
 * Loads the states of appointments once and turns them into the checkboxes of a filter, with the
 * built-in state 0 first and the loaded ones sorted by name after it. The ticked ids are not kept
 * here: they are read from the calendar's view and written back through its change function, so
 * the hook needs the calendar context above it.
 */
import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import type { FilterItem } from '../../ui/lists/SelectionFilterFooter.tsx'
import { useMultiSelection } from '../../ui/lists/useMultiSelection.ts'
import { useCalendar } from './calendarContext.ts'
import { useColorsByUser } from './calendarSettings.ts'
import { COLOR_WITHOUT_STATE } from './useTile.tsx'

/** The state of appointments that have none. */
export const DEFAULT_APPOINTMENT_STATUS = { id: 0, name: 'Standard', hexColorForeground: COLOR_WITHOUT_STATE }

/** The states of appointments and the selected ones. */
export function useAppointmentStateFilter() {
  const { view, change } = useCalendar()
  const isByUser = useColorsByUser()
  const { data, pending, failed, refetch } = useDataProvider({
    operationName: 'GetAppointmentStates',
    entity: 'appointmentState',
    data: { id: null, name: null, hexColorForeground: null },
    once: true,
    // An error message replaces the missing checkboxes. A notification would cover it.
    background: true,
  })
  // Without a colour if tiles are coloured by owner, because a state's colour would then match
  // nothing in the calendar.
  const items = useMemo(
    (): FilterItem[] =>
      [DEFAULT_APPOINTMENT_STATUS, ...sortedByName(data, ({ name }) => name)].map(
        ({ id, name, hexColorForeground }) => ({ id, name, color: isByUser ? undefined : hexColorForeground }),
      ),
    [data, isByUser],
  )
  const selection = useMultiSelection({
    items,
    selectedItem: view.appointmentStates,
    onChange: (appointmentStates) => change({ appointmentStates }),
  })
  // A failed request ends the waiting state and offers the retry instead.
  return { items, selection, isComing: pending && !failed, onTryAgain: failed ? () => void refetch() : undefined }
}
