import { useEffect, useEffectEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { usePrintBag } from '../../core/printBag.tsx'
import { isPageCovered } from '../../ui/layers/layers.tsx'
import { useTable } from '../grid/stateBag.tsx'
import { MOST_ON_PAPER } from '../grid/TableBody.tsx'

/** Puts the list on paper once its rows are loaded, also those that nobody has scrolled to. */
export function usePrintList() {
  const table = useTable()
  const { handlePrint } = usePrintBag()
  return () => void table.loadRows(0, MOST_ON_PAPER - 1).then(handlePrint, wasShown)
}

/** The user has seen why the rows could not be loaded. */
const wasShown = () => {}

/** Whether the list is being put on paper: by a button, by the usual keys or by the browser's own menu, if nothing lies over the page. */
export function usePrinting() {
  const { printing, setPrinting } = usePrintBag()
  const print = usePrintList()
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
  // The browser would not wait for the rows.
  const press = useEffectEvent((event: KeyboardEvent) => {
    const isPrint = (event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey && event.key === 'p'
    if (!isPrint || event.defaultPrevented || isPageCovered()) return
    event.preventDefault()
    print()
  })
  useEffect(() => {
    const [before, after, keys] = [() => begin(), () => end(), (event: KeyboardEvent) => press(event)]
    window.addEventListener('keydown', keys)
    window.addEventListener('beforeprint', before)
    window.addEventListener('afterprint', after)
    return () => {
      window.removeEventListener('keydown', keys)
      window.removeEventListener('beforeprint', before)
      window.removeEventListener('afterprint', after)
    }
  }, [])
  useEffect(() => {
    if (printing && !isBrowserPrinting.current) window.print()
  }, [printing])
  return printing
}
