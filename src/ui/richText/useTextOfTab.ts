import { type KeyboardEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { openByTyping } from '../fields/fieldEntry.ts'
import type { Editor } from './kit.ts'

/** For tabs above an editor: letters that the user types on a tab go into its text. Tab leads there, too. */
export function useTextOfTab() {
  const text = useRef<HTMLElement>(undefined)
  return {
    onInitialized: (editor: Editor) => {
      text.current = editor.text
    },
    onKeyDown: (event: KeyboardEvent) => {
      // The arrow keys reach a tab without opening it.
      const openTab = () => flushSync(() => (event.target as HTMLElement).click())
      if (event.key === 'Tab' && !event.shiftKey) openTab()
      openByTyping(event, () => {
        openTab()
        text.current?.focus()
      })
    },
  }
}
