import { type ReactNode, useEffect } from 'react'
import { useAppSnackbar } from '../core/notify.ts'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'

/** While a user shows the program to others, failed requests are not announced. */
export function DemoModeProvider({ children }: { children: ReactNode }) {
  const { value: isInDemoMode } = useSetting(SettingsCatalogue.isInDemoMode())
  const { setHideApiErrors } = useAppSnackbar()
  useEffect(() => setHideApiErrors(isInDemoMode), [setHideApiErrors, isInDemoMode])
  return children
}
