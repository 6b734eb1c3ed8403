import { useCallback } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { UserAvatar, userColor } from '../../ui/look/UserAvatar.tsx'
import type { Arrangement } from '../../ui/scheduler/types.ts'
import { AppointmentTile, type TileLine, timeText } from './AppointmentTile.tsx'
import type { ShownAppointment } from './appointmentCards.ts'
import { DEFAULT_APPOINTMENT_STATUS } from './appointmentStates.ts'
import { useColorsByUser, useUserAppearance } from './calendarSettings.ts'

/** Where an appointment is drawn. The strip is the row of days above an agenda. */
type Place = Arrangement | 'agenda' | 'strip'

/** Returns a function that draws appointments with the details that fit and that the user has selected. */
export function useTile(place: Place) {
  const showsPartner = useSetting(SettingsCatalogue.calendarAppointmentCardShowBusinesspartner()).value
  const showsProject = useSetting(SettingsCatalogue.calendarAppointmentCardShowProject()).value
  const isByUser = useColorsByUser()
  const showsPicture = useUserAppearance().value === 'Avatar'
  const isWide = useIsScreenFrom('sm')
  return useCallback(
    (shown: ShownAppointment) => {
      const { appointmentState, businessPartner, project, user } = shown.appointment
      const color = appointmentState?.hexColorForeground || DEFAULT_APPOINTMENT_STATUS.hexColorForeground
      return (
        <AppointmentTile
          shown={shown}
          color={isByUser ? user && userColor(user.id) : color}
          isTitleTall={hasRoom(place) && isWide && hoursOf(shown) >= 1.15}
          lines={linesOf(place, shown, [
            ...(showsPartner ? [{ text: businessPartner?.data?.name, isTall: isWide && hoursOf(shown) >= 1.5 }] : []),
            ...(showsProject ? [{ text: project?.name }] : []),
          ])}
          owner={
            !isByUser &&
            (place === 'agenda' || (isWide && place !== 'strip' && !place.includes('By'))) && (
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
    [place, showsPartner, showsProject, isByUser, showsPicture, isWide],
  )
}

const hasRoom = (place: Place) => !['month', 'strip', 'agenda'].includes(place)
const hoursOf = ({ start, end }: ShownAppointment) => end.diff(start).as('hours')

/** The lines below the title. A missing detail leaves an empty line, so that all cards are aligned. */
function linesOf(place: Place, shown: ShownAppointment, details: TileLine[]): TileLine[] {
  const time = { text: timeText(shown) }
  if (place === 'month') return []
  if (place === 'strip')
    return [{ text: shown.appointment.businessPartner?.data?.name }].filter(({ text }) => text && !shown.isWholeDay)
  if (place === 'agenda') return [time, ...(shown.isWholeDay ? [] : details.filter(({ text }) => text))]
  if (place.endsWith('ByRows')) return [time, ...details]
  return shown.isWholeDay ? [] : details
}
