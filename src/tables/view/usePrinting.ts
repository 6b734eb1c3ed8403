import { useEffect, useEffectEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { isPageCovered } from '../../ui/layers/layers.tsx'
import { loadPlaces, whenAnswered } from '../grid/loadPlaces.ts'
import { MOST_ON_PAPER } from '../grid/TableBody.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'

/** Waits for the rows of the present filters, loads those that are missing, then prints the list. */
export function usePrintList() {
  const table = useTable()
  return async () => {
    await whenAnswered(table)
    const places = [0, MOST_ON_PAPER - 1] as const
    // The first request also tells how long the list is.
    if ((await table.loadRows(...places)) && (await loadPlaces(table, () => places))) table.change({ isPrinting: true })
  }
}

/** Prints the list by button, keyboard shortcut or browser menu, unless a dialog covers the page. */
export function usePrinting() {
  const table = useTable()
  const isPrinting = useTableValue(({ state }) => state.isPrinting)
  const print = usePrintList()
  const isBrowserPrinting = useRef(false)
  const begin = useEffectEvent(() => {
    isBrowserPrinting.current = true
    // Synchronous: the browser prints the page as it is when this handler returns.
    if (!isPrinting && !isPageCovered()) flushSync(() => table.change({ isPrinting: true }))
  })
  const end = useEffectEvent(() => {
    isBrowserPrinting.current = false
    table.change({ isPrinting: false })
  })
  // Replaces the browser's shortcut, because the browser would not wait for the rows.
  const press = useEffectEvent((event: KeyboardEvent) => {
    const isPrint =
      (event.ctrlKey || event.metaKey) && !event.shiftKey && !event.altKey && event.key.toLowerCase() === 'p'
    if (!isPrint || event.defaultPrevented || isPageCovered()) return
    event.preventDefault()
    void print()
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
    if (isPrinting && !isBrowserPrinting.current) window.print()
  }, [isPrinting])
}
