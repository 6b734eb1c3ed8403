import { type KeyboardEvent, useEffectEvent, useLayoutEffect, useState } from 'react'
import { isCtrlEnter, isLetter, isOfInputMethod } from '../lib/keys.ts'

interface Options {
  count: number
  /** The identity of an item, so that the active one stays active if others are added before it. */
  keyAt: (index: number) => string | null | undefined
  /** The item that is active until the user moves to another; -1 for none. */
  first: number
  /** Set while the list does not match the typed text yet. */
  pending: boolean
  onMove: (index: number) => void
  /** Chooses an item. `isLeaving` means that the user goes on to the next field. */
  onEnter: (index: number, isLeaving?: boolean) => void
  /** Called for Enter or Tab while the list is pending. `onEnter` follows. */
  onEarlyEnter: (isLeaving: boolean) => void
  /** The user has pressed Enter, and `onEnter` has not been called yet. */
  isConfirmed: boolean
  /** Whether Tab chooses, too. `hasMoved` means that the user has moved to the active item with the keyboard. */
  takesTab: (hasMoved: boolean) => boolean
  /** Called for Tab if it chooses nothing. */
  onTabAway: () => void
  /** Receives letters and blanks that are typed outside of the search field. */
  onLetter: (letter: string) => void
}

/** Moves through a list with the arrow keys while the focus stays in the search field. */
export function useListKeyboard({ count, keyAt, first, pending, isConfirmed, ...on }: Options) {
  const { onMove, onEnter, onEarlyEnter, takesTab, onTabAway, onLetter } = on
  const [moved, setMoved] = useState<{ to: number; key?: string | null; isPointed?: boolean }>()
  const follow = ({ to, key }: { to: number; key?: string | null }) => {
    if (!key || keyAt(to) === key) return to
    for (let index = 0; index < count; index += 1) if (keyAt(index) === key) return index
    return to
  }
  const active = moved ? follow(moved) : first
  const choose = useEffectEvent(() => onEnter(active))
  // An effect after the paint could overwrite a letter that is typed in between.
  useLayoutEffect(() => {
    if (isConfirmed && !pending) choose()
  })
  const moveTo = (index: number) => {
    if (index < 0 || index >= Math.max(1, count)) return
    setMoved({ to: index, key: keyAt(index) })
    onMove(index)
  }
  const moveToStart = () => {
    setMoved(undefined)
    if (moved?.to) onMove(0)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // React events also arrive from popovers that the picker has opened.
    if (!event.currentTarget.contains(event.target as Node)) return
    // Ignores the keys of an input method, and Enter on buttons. Ctrl+Enter saves the form.
    if (isOfInputMethod(event) || isCtrlEnter(event)) return
    const isTab = event.key === 'Tab' && takesTab(!!moved && !moved.isPointed)
    if (event.key === 'Enter' || isTab) {
      if (event.target instanceof HTMLButtonElement) return
      if (!isTab) event.preventDefault()
      if (pending) return onEarlyEnter(isTab)
      return onEnter(active, isTab || undefined)
    }
    if (event.key === 'Tab' && !(event.target instanceof HTMLButtonElement)) onTabAway()
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      if (!isConfirmed) moveTo(active + (event.key === 'ArrowDown' ? 1 : -1))
    } else if (isTyped(event)) {
      event.preventDefault()
      onLetter(event.key)
    }
  }
  // Unlike `moveTo`, `point` does not scroll: the list must not move under the mouse.
  const point = (index: number) => {
    if (index !== active) setMoved({ to: index, key: keyAt(index), isPointed: true })
  }
  /** Chooses what Tab would choose. Returns false if Tab would choose nothing. */
  const leave = () => {
    const isTaken = isConfirmed || takesTab(!!moved && !moved.isPointed)
    // On its way out of the list, the mouse has passed other items.
    if (isTaken && pending) onEarlyEnter(true)
    else if (isTaken) onEnter(moved?.isPointed ? first : active, true)
    return isTaken
  }
  return { active, point, moveTo, moveToStart, onKeyDown, leave }
}

/** Whether a key types a character outside of the search field. A blank on a button presses it. */
const isTyped = (event: KeyboardEvent) =>
  !(event.target instanceof HTMLInputElement) &&
  (isLetter(event) || (event.key === ' ' && !(event.target instanceof HTMLButtonElement)))
