/** Finds texts by several words, in any order and anywhere; "%" and blanks part them. */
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
