import { AdapterLuxon } from '@mui/x-date-pickers/AdapterLuxon'
import { LocalizationProvider } from '@mui/x-date-pickers/LocalizationProvider'
import { deDE } from '@mui/x-date-pickers/locales'
import type { ReactNode } from 'react'
import { useLanguage } from '../../i18n/texts.ts'

const germanTexts = deDE.components.MuiLocalizationProvider.defaultProps.localeText

/** The kit's calendars speak the user's language; their weeks begin on Monday in both. */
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
