import { SettingsCatalogue } from './settings/catalogue.ts'
import { useSetting } from './settings/SettingsProvider.tsx'

/** Whether the user can create Teams meetings. */
export const useIsMsTeamsAvailable = () => useSetting(SettingsCatalogue.msTeamsAvailable()).value === 'True'
