import { AdapterLuxon } from '@mui/x-date-pickers/AdapterLuxon'
import { LocalizationProvider } from '@mui/x-date-pickers/LocalizationProvider'
import { deDE } from '@mui/x-date-pickers/locales'
import type { ReactNode } from 'react'
import { useLanguage } from '../../i18n/texts.ts'

const germanTexts = deDE.components.MuiLocalizationProvider.defaultProps.localeText

/** Sets the language of the calendars. Weeks start on Monday in both languages. */
export function CalendarLocale({ children }: { children: ReactNode }) {
  const isGerman = useLanguage() === 'de'
  return (
    <LocalizationProvider
      dateAdapter={AdapterLuxon}
      adapterLocale={isGerman ? 'de' : 'en-GB'}
      localeText={isGerman ? germanTexts : undefined}
    >
      {children}
    </LocalizationProvider>
  )
}
