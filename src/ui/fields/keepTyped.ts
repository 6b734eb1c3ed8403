import { flushSync } from 'react-dom'
import { isPasting } from '../../lib/keys.ts'

/** In ms. If no field has the focus by then, the form does not open or has no field for text. */
const PATIENCE = 5000

const isText = (element: Element | null) => !!element?.matches('input, textarea, [contenteditable=true]')
/** A form can begin with a picker, whose search field is outside of it. */
export const isField = (element: Element | null) =>
  isText(element) || (!!element?.closest('form') && element.ariaBusy !== 'true')

interface Options {
  before?: string
  confirms?: readonly ('Tab' | 'Enter')[]
  earlier?: readonly KeyboardEvent[]
}

/**
 * Keeps what the user types until a field for text has the focus, or until `write`. The field also receives the key after
 * the text if it is one of `confirms`. `earlier` are keys that were pressed before this code had loaded.
 */
export function keepTyped({ before = '', confirms = [], earlier = [] }: Options) {
  // Only the newest place receives the text: a form can contain an editor that is still loading.
  const taken = keeper?.signal.aborted === false ? keeper.take() : ''
  const waiting = new AbortController()
  const end = () => {
    clearTimeout(timer)
    waiting.abort()
  }
  const timer = setTimeout(end, PATIENCE)
  const options = { capture: true, signal: waiting.signal }
  const isConfirming = (key: string) => confirms.some((one) => one === key)
  let typed = taken + before
  /** The first key that is no text. What follows belongs to another field. */
  let lastKey: string | undefined
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey } = event
    if (key === 'Escape') return end()
    // "@" needs AltGr on German keyboards. A blank before any text presses the focused button.
    if (/^(Shift|Control|Alt|AltGraph|CapsLock|Dead)$/.test(key) || (key === ' ' && !typed)) return
    if (isPasting(event)) return
    const isRemoving = key === 'Backspace'
    const isShortcut = (ctrlKey || metaKey || altKey) && !event.getModifierState('AltGraph')
    const isTyped = (isRemoving || key.length === 1) && !isShortcut
    if (!isTyped && typed && !lastKey && isField(document.activeElement)) {
      // The field already has the focus, so it receives the text now, and then this key.
      write()
      event.stopPropagation()
      if (!document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', event))) event.preventDefault()
      return
    }
    if (lastKey) return
    if (!isTyped) lastKey = key
    // Tab would move the focus to another field, which would then receive the text.
    if (!isTyped && !(typed && isConfirming(key))) return
    event.preventDefault()
    event.stopPropagation()
    if (isTyped) typed = isRemoving ? typed.slice(0, -1) : typed + key
  }
  /** Characters without a key of their own, such as "é", arrive like this as soon as a field has the focus. */
  const onInput = (event: InputEvent) => {
    if (lastKey || event.inputType !== 'insertText') return
    event.preventDefault()
    typed += event.data ?? ''
  }
  const onPaste = (event: ClipboardEvent) => {
    if (lastKey) return
    event.preventDefault()
    event.stopPropagation()
    typed += (event.clipboardData?.getData('text') ?? '').trim().replace(/\s+/g, ' ')
  }
  const write = () => {
    if (waiting.signal.aborted) return
    end()
    if (!typed) return
    // Key by key, as some fields read them: a picker opens its search field with the first one, a duration reads "1:45".
    for (const key of typed) {
      const isUnused = press(key)
      if (isUnused && isText(document.activeElement)) document.execCommand('insertText', false, key)
    }
    if (!lastKey || !isConfirming(lastKey)) return
    press(lastKey)
    // The browser only moves on after a real Tab.
    if (lastKey === 'Tab') (document.activeElement as HTMLElement).blur()
  }
  /** Returns the typed text to a place that the user leaves before it has become a field. */
  const take = () => {
    end()
    return typed
  }
  earlier.forEach(onKeyDown)
  document.addEventListener('keydown', onKeyDown, options)
  document.addEventListener('beforeinput', onInput, options)
  document.addEventListener('paste', onPaste, options)
  // Writes after the event, because some fields first select their text when they get the focus.
  document.addEventListener('focusin', ({ target }) => isField(target as Element) && setTimeout(write), options)
  document.addEventListener('pointerdown', end, options)
  keeper = { write, take, end, signal: waiting.signal }
  return keeper
}

export interface Keeper {
  write: () => void
  take: () => string
  end: () => void
  signal: AbortSignal
}
let keeper: Keeper | undefined

const press = (key: string) =>
  flushSync(() =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })),
  )
