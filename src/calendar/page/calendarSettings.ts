import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'

/** Whether appointments have the colours of their owners; else those of their states. */
export const useColorsByUser = () => useSetting(SettingsCatalogue.calendarAppointmentCardColorBy()).value === 'User'

/** Whether people are shown by their pictures or their initials; each kind of screen has a setting of its own. */
export function useUserAppearance() {
  const isLarge = useIsScreenFrom('lg')
  const isMedium = useIsScreenFrom('md')
  return useSetting(SettingsCatalogue.calendarUserAppearance({ breakpoint: isLarge ? 'lg' : isMedium ? 'md' : 'xs' }))
}
