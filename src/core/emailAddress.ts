import { useCallback } from 'react'
import { t } from '../i18n/texts.ts'
import { useAppSnackbar } from './notify.ts'

const word = String.raw`[^<>()[\]\\.,;:\s@"]+`
const localPart = String.raw`${word}(?:\.${word})*|".+"`
const domain = String.raw`\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[\p{L}\p{M}\d-]+\.)+[\p{L}\p{M}]{2,}`
const emailAddress = new RegExp(`^(?:${localPart})@(?:${domain})$`, 'u')

export const isEmailAddress = (text: string) => emailAddress.test(text)

/** Returns a function that checks an e-mail address. It shows an error for an invalid one unless `notify` is false. */
export function useEmailAddressCheck() {
  const { enqueueSnackbar } = useAppSnackbar()
  return useCallback(
    (text: string, notify = true) => {
      const email = text.trim()
      const match = emailAddress.exec(email)
      if (!match && notify)
        enqueueSnackbar(t('ERROR.INVALID_EMAIL_ADDRESS', { email }), { variant: 'error', autoHideDuration: 3000 })
      return match
    },
    [enqueueSnackbar],
  )
}
