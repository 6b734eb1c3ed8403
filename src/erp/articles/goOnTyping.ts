/**
 * Writes typed digits into a number field although a dialog has just opened over it, because the user may be looking at
 * the keyboard. An Enter or Tab after the digits does not reach the dialog either. Returns a function that ends this.
 */
export function goOnTyping(field = document.activeElement) {
  const asking = new AbortController()
  const end = () => asking.abort()
  if (!(field instanceof HTMLInputElement)) return end
  const { value, selectionStart, selectionEnd } = field
  const isReplaced = selectionStart === 0 && selectionEnd === value.length
  // The digits are collected here, because the field has formatted its text when it lost the focus.
  let text = isReplaced ? '' : value
  let isTyped = false
  let isComplete = false
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (isComplete || ctrlKey || metaKey || altKey || (target as Element).matches('input')) return
    if (/^[\d.,]$/.test(key)) text += key
    else if (isTyped && key === 'Backspace') text = text.slice(0, -1)
    else if (isTyped && /^(Enter|Tab)$/.test(key)) isComplete = true
    else return
    event.preventDefault()
    event.stopPropagation()
    if (isComplete) return
    isTyped = true
    field.setRangeText(text, 0, field.value.length, 'end')
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  }
  document.addEventListener('keydown', onKeyDown, { capture: true, signal: asking.signal })
  return end
}
