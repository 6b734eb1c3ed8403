import { useEffect, useEffectEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { usePrintBag } from '../../core/printBag.tsx'
import { isPageCovered } from '../../ui/layers.tsx'

/** Whether the list is being put on paper: by a button, or by the browser's own menu while nothing lies over the page. */
export function usePrinting() {
  const { printing, setPrinting } = usePrintBag()
  const isBrowserPrinting = useRef(false)
  const begin = useEffectEvent(() => {
    isBrowserPrinting.current = true
    // The browser takes the page as it is when this ends.
    if (!printing && !isPageCovered()) flushSync(() => setPrinting(true))
  })
  const end = useEffectEvent(() => {
    isBrowserPrinting.current = false
    setPrinting(false)
  })
  useEffect(() => {
    const [before, after] = [() => begin(), () => end()]
    window.addEventListener('beforeprint', before)
    window.addEventListener('afterprint', after)
    return () => {
      window.removeEventListener('beforeprint', before)
      window.removeEventListener('afterprint', after)
    }
  }, [])
  useEffect(() => {
    if (printing && !isBrowserPrinting.current) window.print()
  }, [printing])
  return printing
}
