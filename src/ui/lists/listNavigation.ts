import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { isOfInputMethod } from '../../lib/keys.ts'

/**
 * Keyboard navigation in a list of results while the focus stays in the search field: arrow keys move, Enter clicks the
 * row. Put `onKeyDown` on an element around both and `rowProps(index)` on every row; the active row has `data-active`.
 * While the items belong to an earlier text (`isCurrent` is false), Enter waits for the new ones.
 */
export function useKeyboardListNavigation(items: readonly unknown[], isCurrent = true) {
  const [position, setKeyboardLocation] = useState(0)
  const rows = useRef(new Map<number, HTMLElement>())
  const active = Math.max(0, Math.min(position, items.length - 1))

  const moveTo = (next: number) => {
    if (next < 0 || next >= items.length) return
    setKeyboardLocation(next)
    rows.current.get(next)?.scrollIntoView({ block: 'nearest' })
  }
  const [choose, chooseNothing] = useWhenLoaded(!isCurrent, () => rows.current.get(active)?.click())
  const keys: Record<string, () => void> = {
    ArrowUp: () => moveTo(active - 1),
    ArrowDown: () => moveTo(active + 1),
    Enter: choose,
  }
  return {
    active,
    setKeyboardLocation,
    onKeyDown: (event: KeyboardEvent) => {
      chooseNothing()
      if (!keys[event.key] || isOfInputMethod(event)) return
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

/** Delays Enter until the list matches the typed text, so that it chooses the first result of that text. */
export function useWhenLoaded(pending: boolean, action: () => void) {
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

/** The time in ms after which a typed letter can begin a new word. */
const PAUSE = 1000

const NOTHING_TYPED = { text: '', at: -PAUSE }

/**
 * Finds an entry by its first letters, as native lists do. The first letter and repeated ones move on to the next entry.
 * The result also has the typed text, which may begin no entry. Call `restart` after a choice.
 */
export function useFindByLetters() {
  const typed = useRef(NOTHING_TYPED)
  const findByLetters = (
    letter: string,
    names: readonly string[],
    active: number,
  ): { text: string; index?: number } => {
    const at = performance.now()
    const isNewWord = at - typed.current.at >= PAUSE
    if (letter === ' ' && isNewWord) return { text: '' }
    const find = (text: string) => {
      const word = text.toLowerCase()
      const isRepeated = word === word[0]!.repeat(word.length)
      const wanted = isRepeated ? word[0]! : word
      const order = names.map((_, step) => (active + step + Number(isRepeated)) % names.length)
      return { text, index: order.find((index) => names[index]!.toLowerCase().startsWith(wanted)) }
    }
    const continued = find(typed.current.text + letter)
    const begun = isNewWord ? find(letter) : continued
    const found = begun.index === undefined ? continued : begun
    typed.current = { text: found.text, at }
    return found
  }
  const restart = () => {
    typed.current = NOTHING_TYPED
  }
  return { findByLetters, restart }
}
