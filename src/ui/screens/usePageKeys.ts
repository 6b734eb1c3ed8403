import { useEffectEvent, useLayoutEffect } from 'react'
import { isPageCovered } from '../layers/layers.tsx'

/** Keyboard shortcuts of the page. They are off while a layer is open or the user is typing. */
export function usePageKeys(keys: Partial<Record<string, (event: KeyboardEvent) => void>>) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, target, defaultPrevented, ctrlKey, metaKey, altKey, shiftKey } = event
    const isTyping = (target as Element).closest?.('input, textarea, select, [contenteditable=true]')
    if (defaultPrevented || ctrlKey || metaKey || altKey || shiftKey || isTyping || isPageCovered()) return
    keys[key]?.(event)
  })
  // A normal effect can run after the first key.
  useLayoutEffect(() => {
    window.addEventListener('keydown', press)
    return () => window.removeEventListener('keydown', press)
  }, [])
}
