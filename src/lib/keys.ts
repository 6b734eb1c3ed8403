import type { KeyboardEvent } from 'react'

/** Whether a key writes something. A blank presses buttons. */
export const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey
