/**
 * Returns a search function. All words of the text must match, in any order and at any position. "%" and spaces
 * separate words.
 */
export function finder(text: unknown) {
  const words = String(text ?? '')
    .toLowerCase()
    .split(/[%\s]+/)
    .filter(Boolean)
  return (...texts: unknown[]) => {
    const all = texts.join(' ').toLowerCase()
    return words.every((word) => all.includes(word))
  }
}
