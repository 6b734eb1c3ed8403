import { expect, test } from 'vitest'
import { clickedPlace, indexOfPlace, rangeOfPlace } from './clickedPlace.ts'

const element = (html: string) => {
  const made = document.createElement('div')
  made.innerHTML = html
  document.body.replaceChildren(made)
  return made
}

const plain = 'Erste Zeile\n\nZweite  http://a.example'
test.each([
  // The clicked text node and the offset in it, and the text that follows the caret in the editor.
  ['the end of a line', 0, 11, '\n\nZweite  http://a.example'],
  ['the start of a line', 0, 13, 'Zweite  http://a.example'],
  ['a word', 0, 16, 'ite  http://a.example'],
  ['the start of a link', 1, 0, 'http://a.example'],
  ['the end', 1, 16, ''],
])('the caret is where the user has clicked: %s', (_, node, offset, after) => {
  const shown = element('<p>Erste Zeile\n\nZweite  <a>http://a.example</a></p>').firstElementChild!
  const text = [shown.firstChild!, shown.lastElementChild!.firstChild!][node]!
  getSelection()!.collapse(text, offset)
  const place = clickedPlace(shown)
  expect(plain.slice(indexOfPlace(plain, place))).toBe(after)

  const editor = element('<div>Erste Zeile</div><div><br></div><div>Zweite &nbsp;http://a.example</div>')
  const rest = rangeOfPlace(editor, place)
  rest.setEnd(editor, editor.childNodes.length)
  expect(rest.toString().replace(/\s/g, '')).toBe(after.replace(/\s/g, ''))
  expect(rest.startContainer.textContent).toBe(offset === 11 ? 'Erste Zeile' : 'Zweite \u00a0http://a.example')
})

test('without a place the caret is at the end', () => {
  getSelection()!.removeAllRanges()
  expect(clickedPlace(element('Text'))).toBeUndefined()
  expect(indexOfPlace('Text')).toBe(4)
  expect(rangeOfPlace(element('<div>Text</div>')).startOffset).toBe(4)
})
