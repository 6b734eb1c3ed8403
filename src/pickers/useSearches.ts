import { type RefObject, use, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { TypedTextContext } from './typedText.tsx'

interface Options {
  /** The texts at the start. */
  searches?: readonly string[]
  /** Receives the first text. */
  onSearchValueChange?: (text: string) => void
}

/**
 * The texts that the user has typed. The list answers the first one. Enter can come before the answer: the next letters
 * then begin another text, so all texts but the last are confirmed.
 */
export function useSearches(
  field: RefObject<HTMLInputElement | null>,
  { searches, onSearchValueChange }: Options = {},
) {
  const typed = use(TypedTextContext)
  const [texts, keepTexts] = useState(() => searches ?? [typed.get()])
  /**
   * The item that was chosen last. In a picker for several values, the text of its search stays and is selected, so that
   * typing replaces it. Leaving the picker does not choose by it again.
   */
  const [answered, setAnswered] = useState<{ key?: string }>()
  const search = texts[0]!
  const resume = useEffectEvent(() => {
    if (!search) return
    onSearchValueChange?.(search)
    // Typing replaces the earlier search.
    field.current?.select()
  })
  useLayoutEffect(() => resume(), [])
  useEffect(() => {
    if (answered && document.activeElement === field.current) field.current?.select()
  }, [answered, field])
  const setTexts = (next: readonly string[]) => {
    keepTexts(next)
    setAnswered(undefined)
    typed.keep(next[0]!)
    if (next[0] !== search) onSearchValueChange?.(next[0]!)
  }
  return {
    texts,
    answered,
    setTexts,
    /** Confirms the last text. */
    confirm: () => {
      if (texts.length === 1 || texts.at(-1)) setTexts([...texts, ''])
    },
    answer: (key?: string) => {
      keepTexts([search])
      setAnswered({ key })
      typed.keep('')
    },
  }
}
