import { useEffect, useEffectEvent } from 'react'

/** Calls `tryAgain` when the network is back. */
export function useBackOnline(tryAgain: (() => unknown) | undefined) {
  const onOnline = useEffectEvent(() => void tryAgain?.())
  useEffect(() => {
    const listener = () => onOnline()
    window.addEventListener('online', listener)
    return () => window.removeEventListener('online', listener)
  }, [])
}
