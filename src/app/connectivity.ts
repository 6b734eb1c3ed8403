import { useEffect } from 'react'
import { closeNotice, notify } from '../core/notify.ts'
import { t } from '../i18n/texts.ts'

/** Says when the network is gone, and clears the messages when it is back. */
export function useConnectivityNotice() {
  useEffect(() => {
    const onOffline = () =>
      notify({ text: t('ERROR.NO_INTERNET_CONNECTION'), variant: 'error', autoHideDuration: null })
    const onOnline = () => closeNotice()
    window.addEventListener('offline', onOffline)
    window.addEventListener('online', onOnline)
    return () => {
      window.removeEventListener('offline', onOffline)
      window.removeEventListener('online', onOnline)
    }
  }, [])
}
