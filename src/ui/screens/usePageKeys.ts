import { useEffect, useEffectEvent } from 'react'
import { isPageCovered } from '../layers/layers.tsx'

/** Keys that mean the page itself: they work while nothing lies over it and nobody types. */
export function usePageKeys(keys: Partial<Record<string, (event: KeyboardEvent) => void>>) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, target, defaultPrevented, ctrlKey, metaKey, altKey, shiftKey } = event
    const isTyping = (target as Element).closest?.('input, textarea, select, [contenteditable=true]')
    if (defaultPrevented || ctrlKey || metaKey || altKey || shiftKey || isTyping || isPageCovered()) return
    keys[key]?.(event)
  })
  useEffect(() => {
    window.addEventListener('keydown', press)
    return () => window.removeEventListener('keydown', press)
  }, [])
}
