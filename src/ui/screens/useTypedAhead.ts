import { useLayoutEffect } from 'react'

/** In ms. After it, the form does not open, or has no field for text. */
const PATIENCE = 5000

/**
 * While a new form is loading, keeps what the user types and then writes it into the field that gets the focus. A click
 * or Escape discards it.
 */
export function useTypedAhead(isNew: boolean) {
  useLayoutEffect(() => (isNew && !isField(document.activeElement) ? keepTyped() : undefined), [isNew])
}

const isText = (element: Element | null) => !!element?.matches('input, textarea, [contenteditable=true]')
/** A form can begin with a picker, whose search field is outside of it. */
const isField = (element: Element | null) => isText(element) || !!element?.closest('form')

function keepTyped() {
  const waiting = new AbortController()
  const end = () => waiting.abort()
  const options = { capture: true, signal: waiting.signal }
  let typed = ''
  let isComplete = false
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey } = event
    if (key === 'Escape') return end()
    if (key === 'Shift') return
    // Only a letter or digit begins a text: a blank presses the focused button.
    const isTyped = key.length === 1 && !ctrlKey && !metaKey && !altKey && /^[\p{L}\p{N}]/u.test(typed + key)
    // What follows a key such as Tab belongs to another field.
    isComplete ||= !isTyped
    if (isComplete) return
    event.preventDefault()
    event.stopPropagation()
    typed += key
  }
  const write = () => {
    if (waiting.signal.aborted) return
    end()
    if (!typed) return
    // A picker opens its search field with the first letter.
    const press = new KeyboardEvent('keydown', { key: typed[0], bubbles: true, cancelable: true })
    if (!isText(document.activeElement)) document.activeElement?.dispatchEvent(press)
    if (isText(document.activeElement)) document.execCommand('insertText', false, typed)
  }
  document.addEventListener('keydown', onKeyDown, options)
  // Some fields select their text when they get the focus.
  document.addEventListener('focusin', ({ target }) => isField(target as Element) && setTimeout(write), options)
  document.addEventListener('pointerdown', end, options)
  const timer = setTimeout(end, PATIENCE)
  return () => {
    clearTimeout(timer)
    end()
  }
}
