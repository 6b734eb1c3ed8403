import { createContext } from 'react'

/** Whether the form fills in the email address, and a function to stop that. */
export const EmailSuggestionContext = createContext({
  enableEMailSuggestions: false,
  setEnableEMailSuggestions: (_enabled: boolean) => {},
})
