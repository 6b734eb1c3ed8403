import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'

/** Whether the colour of appointments shows their owner. Otherwise it shows their state. */
export const useColorsByUser = () => useSetting(SettingsCatalogue.calendarAppointmentCardColorBy()).value === 'User'

/** Whether users are shown with pictures or initials. There is one setting per screen size. */
export function useUserAppearance() {
  const isLarge = useIsScreenFrom('lg')
  const isMedium = useIsScreenFrom('md')
  return useSetting(SettingsCatalogue.calendarUserAppearance({ breakpoint: isLarge ? 'lg' : isMedium ? 'md' : 'xs' }))
}
