import { type ReactNode, useEffect } from 'react'
import { useAppSnackbar } from '../core/notify.ts'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'

/** Hides messages about failed requests while the user demonstrates the program. */
export function DemoModeProvider({ children }: { children: ReactNode }) {
  const { value: isInDemoMode } = useSetting(SettingsCatalogue.isInDemoMode())
  const { setHideApiErrors } = useAppSnackbar()
  useEffect(() => setHideApiErrors(isInDemoMode), [setHideApiErrors, isInDemoMode])
  return children
}
