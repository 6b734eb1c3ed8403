import { useEffect } from 'react'
import { closeNotice, notifyOffline } from '../core/notify.ts'

/** Says when the network is gone, and clears the messages when it is back. */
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
