import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { isLetter } from '../lib/keys.ts'

interface Options {
  count: number
  /** The list does not answer yet what was typed. */
  pending: boolean
  onMove: (index: number) => void
  onEnter: (index: number) => void
  /** Hears what is typed into the list itself. */
  onLetter?: (letter: string) => void
}

/** Walks through a picker's list with the arrow keys while the focus stays in its search field. */
export function useListKeyboard({ count, pending, onMove, onEnter, onLetter }: Options) {
  const [active, setActive] = useState(0)
  const [choose, chooseNothing] = useWhenLoaded(pending, () => onEnter(active))
  const moveTo = (index: number) => {
    if (index === active || index < 0 || index >= Math.max(1, count)) return
    setActive(index)
    onMove(index)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // Enter that only confirms a composed character chooses nothing; one on a button presses that.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      if (event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      return choose()
    }
    chooseNothing()
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      moveTo(active + (event.key === 'ArrowDown' ? 1 : -1))
    } else if (onLetter && isLetter(event)) {
      event.preventDefault()
      onLetter(event.key)
    }
  }
  // The mouse marks a row as well, but nothing may scroll away below it.
  return { active, point: setActive, moveTo, onKeyDown }
}

/** Who types and presses Enter means the first hit for what he typed, not what still stands there. */
function useWhenLoaded(pending: boolean, action: () => void) {
  const isWaiting = useRef(false)
  const act = useEffectEvent(() => {
    if (isWaiting.current) action()
    isWaiting.current = false
  })
  useEffect(() => {
    if (!pending) act()
  }, [pending])
  const wait = (waits: boolean) => {
    isWaiting.current = waits
  }
  return [() => (pending ? wait(true) : action()), () => wait(false)] as const
}
