/**
 * While a question covers the number field in which the user is typing, the typed digits still belong to the field, and so
 * does an Enter or Tab after them: the user may not have looked up. Returns a function that ends this.
 */
export function goOnTyping(field = document.activeElement) {
  const asking = new AbortController()
  const end = () => asking.abort()
  if (!(field instanceof HTMLInputElement)) return end
  const { value, selectionStart, selectionEnd } = field
  const isReplaced = selectionStart === 0 && selectionEnd === value.length
  // The field formats its text when it loses the focus, so it cannot simply be continued.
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
