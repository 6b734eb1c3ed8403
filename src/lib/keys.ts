import type { KeyboardEvent } from 'react'

/** Whether a key types a character. Space is excluded because it presses buttons. */
export const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

export const isPasting = ({ key, ctrlKey, metaKey }: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey'>) =>
  (ctrlKey || metaKey) && key.toLowerCase() === 'v'

/**
 * Whether an input method handles the key itself, such as the Enter that confirms Japanese characters. `isComposing` does
 * not tell this: the keyboards of Android compose every word, and their Enter is meant for the page.
 */
export const isOfInputMethod = ({ keyCode }: Pick<KeyboardEvent, 'keyCode'>) => keyCode === 229

/** The keys that save or send a text with several lines. */
export const isCtrlEnter = ({ key, ctrlKey, metaKey }: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey'>) =>
  key === 'Enter' && (ctrlKey || metaKey)
