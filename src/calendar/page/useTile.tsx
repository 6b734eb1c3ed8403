import type { DateTime } from 'luxon'
import { useCallback } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom, useIsUpright } from '../../lib/dom.ts'
import { UserAvatar, userColor } from '../../ui/look/UserAvatar.tsx'
import type { Arrangement } from '../../ui/scheduler/types.ts'
import { AppointmentTile, periodText, shortTimeText, type TileLine } from './AppointmentTile.tsx'
import type { ShownAppointment } from './appointmentCards.ts'
import { useCalendar } from './calendarContext.ts'
import { useColorsByUser, useUserAppearance } from './calendarSettings.ts'

export const COLOR_WITHOUT_STATE = 'var(--rule-strong)'

/** Where an appointment is drawn. The strip is the row of days above an agenda. */
type Place = Arrangement | 'agenda' | 'strip'

/** Returns a function for the colour of an appointment: that of its owner or of its state. */
export function useColorOf() {
  const isByUser = useColorsByUser()
  return useCallback(
    ({ appointment: { user, appointmentState } }: ShownAppointment) =>
      isByUser ? user && userColor(user.id) : appointmentState?.hexColorForeground || COLOR_WITHOUT_STATE,
    [isByUser],
  )
}

/** Returns a function that draws appointments with the details that fit and that the user has selected. */
export function useTile(place: Place) {
  const showsPartner = useSetting(SettingsCatalogue.calendarAppointmentCardShowBusinesspartner()).value
  const showsProject = useSetting(SettingsCatalogue.calendarAppointmentCardShowProject()).value
  const isByUser = useColorsByUser()
  const colorOf = useColorOf()
  const showsPicture = useUserAppearance().value === 'Avatar'
  const [isTablet, isUpright] = [useIsScreenFrom('sm'), useIsUpright()]
  const isWide = isTablet || !isUpright
  const { userIds, focusedUserIds } = useCalendar().view
  const isOfSeveral = (focusedUserIds.length || userIds.length) > 1
  const showsOwner = isOfSeveral && !isByUser && place !== 'strip' && !place.includes('By')
  return useCallback(
    (shown: ShownAppointment, day?: DateTime) => {
      const { businessPartner, project, user } = shown.appointment
      return (
        <AppointmentTile
          shown={shown}
          color={colorOf(shown)}
          time={timeOf(place, shown, isWide, day)}
          isDense={['month', 'strip'].includes(place) || place.startsWith('day')}
          titleLines={titleLinesOf(place, shown)}
          isLow={place.startsWith('day') && !shown.isWholeDay && hoursOf(shown) < 0.4}
          lines={linesOf(place, shown, [
            ...(showsPartner
              ? [{ text: businessPartner?.data?.name, isTall: place.startsWith('day') && hoursOf(shown) >= 1.5 }]
              : []),
            ...(showsProject ? [{ text: project?.name }] : []),
          ])}
          owner={
            showsOwner && (
              <UserAvatar
                userId={user?.id}
                appearance={showsPicture && user?.userKind !== 'RESSOURCE' ? 'avatar' : 'initials'}
                size="m"
              />
            )
          }
        />
      )
    },
    [place, showsPartner, showsProject, colorOf, showsPicture, isWide, showsOwner],
  )
}

const hoursOf = ({ start, end }: ShownAppointment) => end.diff(start).as('hours')

/** The number of lines that the title can have. In a day, they leave room for the lines below it. */
function titleLinesOf(place: Place, shown: ShownAppointment) {
  if (!place.startsWith('day')) return ['month', 'strip'].includes(place) ? 1 : 2
  return hoursOf(shown) < 1.15 ? 1 : Math.max(2, Math.floor(hoursOf(shown) * 2) - 2)
}

/** Returns the time if the position of the card does not show it. Narrow columns only have room for one time. */
function timeOf(place: Place, shown: ShownAppointment, isWide: boolean, day?: DateTime) {
  if (place === 'strip' || place.startsWith('day')) return undefined
  if (place === 'month') return isWide && !shown.isWholeDay ? periodText(shown) : undefined
  return isWide || place === 'agenda' ? periodText(shown) : shortTimeText(shown, day)
}

/** The lines below the title. */
function linesOf(place: Place, { appointment, isWholeDay }: ShownAppointment, details: TileLine[]): TileLine[] {
  if (place === 'month' || (isWholeDay && !place.endsWith('ByRows'))) return []
  const lines = place === 'strip' ? [{ text: appointment.businessPartner?.data?.name }] : details
  return lines.filter(({ text }) => text)
}
