import type { FocusEvent, InputEvent } from 'react'

/** Selects the whole text of a field that gets the focus, so that typing replaces it. */
export function selectAll({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
  if (!input.matches(':active')) return input.select()
  // The browser places the caret after this event. Select when the press ends, unless the user has dragged a selection.
  const select = () => {
    if (document.activeElement === input && input.selectionStart === input.selectionEnd) input.select()
  }
  document.addEventListener('click', select, { capture: true, once: true })
}

/** Ignores typed letters in a number. Pasted text may contain them: "12,50 EUR". */
export function refuseLetters(event: InputEvent<HTMLInputElement>) {
  if (/^[^\d.,−-]$/.test(event.data)) event.preventDefault()
}
