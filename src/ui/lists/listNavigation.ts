import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'

/**
 * Walks through a list of results while the focus stays in the search field: arrows move, Enter clicks the row.
 * `onKeyDown` belongs around both, `rowProps(index)` on every row; the marked one has `data-active`.
 * While the items still belong to an earlier text (`isCurrent` is false), Enter waits for the right ones.
 */
export function useKeyboardListNavigation(items: readonly unknown[], isCurrent = true) {
  const isWaiting = useRef(false)
  const [position, setKeyboardLocation] = useState(0)
  const rows = useRef(new Map<number, HTMLElement>())
  const active = Math.max(0, Math.min(position, items.length - 1))

  const moveTo = (next: number) => {
    if (next < 0 || next >= items.length) return
    setKeyboardLocation(next)
    rows.current.get(next)?.scrollIntoView({ block: 'nearest' })
  }
  const choose = () => {
    isWaiting.current = !isCurrent
    if (isCurrent) rows.current.get(active)?.click()
  }
  const catchUp = useEffectEvent(() => {
    if (isWaiting.current) choose()
  })
  useEffect(() => catchUp(), [isCurrent])
  const keys: Record<string, () => void> = {
    ArrowUp: () => moveTo(active - 1),
    ArrowDown: () => moveTo(active + 1),
    Enter: choose,
  }
  return {
    active,
    setKeyboardLocation,
    onKeyDown: (event: KeyboardEvent) => {
      // Enter that only confirms a composed character chooses nothing.
      isWaiting.current = false
      if (!keys[event.key] || event.nativeEvent.isComposing) return
      event.preventDefault()
      keys[event.key]!()
    },
    rowProps: (index: number) => ({
      'data-active': index === active || undefined,
      ref: (row: HTMLElement | null) => {
        if (row) rows.current.set(index, row)
        else rows.current.delete(index)
      },
    }),
  }
}

/** Gives an input the focus shortly after it became active, when what opens around it has come to rest. */
export function useAutoFocus<T extends HTMLInputElement | HTMLTextAreaElement>(isActive: boolean, select = true) {
  const input = useRef<T>(null)
  useEffect(() => {
    if (!isActive) return
    const timer = setTimeout(() => {
      input.current?.focus()
      if (select) input.current?.select()
    }, 250)
    return () => clearTimeout(timer)
  }, [isActive, select])
  return input
}
