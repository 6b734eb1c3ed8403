import { useEffect } from 'react'
import { closeNotice, notifyOffline } from '../core/notify.ts'

/** Shows a message while the browser is offline. */
export function useConnectivityNotice() {
  useEffect(() => {
    const onOnline = () => closeNotice()
    window.addEventListener('offline', notifyOffline)
    window.addEventListener('online', onOnline)
    return () => {
      window.removeEventListener('offline', notifyOffline)
      window.removeEventListener('online', onOnline)
    }
  }, [])
}
