/** A place in a text. It does not count blanks, because the editor of a text arranges them differently. */
export interface TextPlace {
  /** The number of letters before the place. */
  letters: number
  /** Directly before the next letter, not after the last one. */
  isBeforeNext: boolean
}

/** Returns where the user has clicked into a shown text. */
export function clickedPlace(shown: Element): TextPlace | undefined {
  const { focusNode, focusOffset } = getSelection()!
  if (!focusNode || !shown.contains(focusNode)) return undefined
  const before = document.createRange()
  before.setStart(shown, 0)
  before.setEnd(focusNode, focusOffset)
  const text = before.toString()
  return { letters: text.replace(/\s/g, '').length, isBeforeNext: !focusOffset || /\s$/.test(text) }
}

/** Returns the place as an index into the text. Without a place it is the end. */
export function indexOfPlace(text: string, place?: TextPlace) {
  const letter = place && [...text.matchAll(/\S/g)][place.letters - (place.isBeforeNext ? 0 : 1)]
  return letter ? letter.index + (place.isBeforeNext ? 0 : 1) : text.length
}

/** Returns the place in the text of an element. */
export function rangeOfPlace(element: Element, place?: TextPlace) {
  const range = document.createRange()
  range.selectNodeContents(element)
  range.collapse(false)
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  let index = indexOfPlace(element.textContent, place)
  while (texts.nextNode()) {
    const { length } = texts.currentNode as Text
    if (index < length || (index === length && !place?.isBeforeNext)) {
      range.setStart(texts.currentNode, index)
      range.collapse(true)
      break
    }
    index -= length
  }
  return range
}
