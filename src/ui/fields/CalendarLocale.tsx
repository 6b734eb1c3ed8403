import { AdapterLuxon } from '@mui/x-date-pickers/AdapterLuxon'
import { LocalizationProvider } from '@mui/x-date-pickers/LocalizationProvider'
import { deDE } from '@mui/x-date-pickers/locales'
import { type ReactNode, useDeferredValue } from 'react'
import { useLanguage } from '../../i18n/texts.ts'

const germanTexts = deDE.components.MuiLocalizationProvider.defaultProps.localeText

/**
 * Sets the language of the calendars. Weeks start on Monday in both languages. A calendar follows the text that is typed
 * into its field, but renders after it, so that typing stays fast.
 */
export function CalendarLocale({ children }: { children: ReactNode }) {
  const isGerman = useLanguage() === 'de'
  return (
    <LocalizationProvider
      dateAdapter={AdapterLuxon}
      adapterLocale={isGerman ? 'de' : 'en-GB'}
      localeText={isGerman ? germanTexts : undefined}
    >
      {useDeferredValue(children)}
    </LocalizationProvider>
  )
}
