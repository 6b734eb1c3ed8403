import type { FocusEvent, InputEvent } from 'react'

/** When a field gets the focus, all of its text is selected: what is typed takes its place. */
export function selectAll({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
  if (!input.matches(':active')) return input.select()
  // The press places the caret after the focus, or begins to drag a selection, which stays.
  const select = () => {
    if (document.activeElement === input && input.selectionStart === input.selectionEnd) input.select()
  }
  document.addEventListener('click', select, { capture: true, once: true })
}

/** Letters do nothing in a number. A pasted text may have them: "12,50 EUR". */
export function refuseLetters(event: InputEvent<HTMLInputElement>) {
  if (/^[^\d.,−-]$/.test(event.data)) event.preventDefault()
}
