import { createContext } from 'react'

/** Whether the form writes the e-mail address by itself, and how to end that. */
export const EmailSuggestionContext = createContext({
  enableEMailSuggestions: false,
  setEnableEMailSuggestions: (_enabled: boolean) => {},
})
