import { expect, onTestFinished, test, vi } from 'vitest'
import { type EditorOptions, makeEditor } from './kit.ts'

function open(html: string, options: Partial<EditorOptions> = {}) {
  const place = document.body.appendChild(document.createElement('div'))
  const editor = makeEditor(place, {
    placeholder: '',
    baseUrl: 'https://server.example',
    onChange: () => {},
    onFiles: () => {},
    onCaption: () => {},
    onHiddenPictures: () => {},
    ownPictures: () => new Set(),
    ...options,
  })
  onTestFinished(() => {
    editor.destroy()
    place.remove()
  })
  editor.show(html)
  return editor
}

test('keeps typed code and removes only empty attributes', () => {
  const { getHtml } = open('<div style="">&lt;td style=""&gt;</div>')
  expect(getHtml()).toBe('<div>&lt;td style=""&gt;</div>')
})

const BELOW = '<div class="signature">Gruß</div><hr class="quoted-mail"><div>Zitat</div>'

test.each([
  ['<div>Hallo</div>', '<div>Hallo|</div>'],
  [`<div>Hallo</div>${BELOW}`, `<div>Hallo|</div>${BELOW}`],
  [`<div><br></div>${BELOW}`, `<div>|<br></div>${BELOW}`],
  [BELOW, `|${BELOW}`],
])('inserts into the own text of %s before the first click', (html, expected) => {
  const { getPlace, text } = open(html)
  getSelection()!.removeAllRanges()
  getPlace().insertNode(new Text('|'))
  expect(text.innerHTML).toBe(expected)
})

test.each([
  ['<div>Später</div>', ['<div>Später<img></div>']],
  [`<div>Später</div>${BELOW}`, [`<div>Später<img></div>${BELOW}`]],
  [undefined, []],
])('adds a picture that arrives after closing to the current text: %s', (laterText, expected) => {
  const onChange = vi.fn()
  const editor = open('<div>Früher</div>', { onChange, laterText: () => laterText })
  editor.destroy()
  editor.insertPicture(document.createElement('img'))
  expect(onChange.mock.calls.flat()).toEqual(expected)
})

test('inserts at the last caret while it is elsewhere', () => {
  const { getPlace, show, text } = open(`<div>Hallo Welt</div>${BELOW}`)
  getSelection()!.collapse(text.querySelector('div')!.firstChild, 5)
  document.dispatchEvent(new Event('selectionchange'))
  getSelection()!.removeAllRanges()
  getPlace().insertNode(new Text('|'))
  expect(text.innerHTML).toBe(`<div>Hallo| Welt</div>${BELOW}`)

  show(`<div>Vorlage</div>${BELOW}`)
  getPlace().insertNode(new Text('|'))
  expect(text.innerHTML).toBe(`<div>Vorlage|</div>${BELOW}`)
})

test.each([
  ['in a line', '<div>Leck an der Wanne</div>'],
  ['in the first line, which has no element', 'Leck an der Wanne'],
])('inserts pictures %s where the user wanted them, although they have written on', (_, html) => {
  const { getPlace, insertPicture, text } = open(html)
  const words = (text.querySelector('div') ?? text).firstChild as Text
  getSelection()!.collapse(words, words.length)
  let place: Range | undefined = getPlace()
  words.appendData(', bitte Dichtung bestellen')
  for (const alt of ['1', '2']) place = insertPicture(Object.assign(new Image(), { alt }), place)
  expect(text.innerHTML).toMatch(
    /^(<div>)?Leck an der Wanne<img alt="1"[^>]*><img alt="2"[^>]*>, bitte Dichtung bestellen/,
  )
})

const TABLE = '<table><tbody><tr><td>Menge</td></tr></tbody></table>'

function paste(text: HTMLElement, html: string) {
  const event = new Event('beforeinput', { bubbles: true, cancelable: true })
  text.dispatchEvent(
    Object.assign(event, { dataTransfer: { getData: () => html, files: [] }, getTargetRanges: () => [] }),
  )
}

test.each([
  ['the end', '<div>Oben</div>', ''],
  ['a signature', `<div>Oben</div>${BELOW}`, 'GrußZitat'],
  ['a quoted mail with a table', `<div>Oben</div><hr class="quoted-mail">${TABLE}`, 'Menge'],
])('the user continues below a table that was pasted above %s', (_, html, following) => {
  const { text, focus, getPlace } = open(html)
  focus()
  getSelection()!.collapse(text.querySelector('div')!.firstChild, 4)
  paste(text, TABLE)
  getPlace().insertNode(new Text('weiter'))
  const below = document.createRange()
  below.setStartAfter(text.querySelector('table')!)
  below.setEndAfter(text.lastChild!)
  expect(below.toString().replaceAll('\uFEFF', '')).toBe(`weiter${following}`)
})

test('completes the address of a link for mails, but loading it is no change', () => {
  const onChange = vi.fn()
  const { change } = open('<div><a href="www.kunde.example">Seite</a></div>', { onChange })
  change(() => {})
  expect(onChange).not.toHaveBeenCalled()
  change((text) => text.append('!'))
  expect(onChange).toHaveBeenCalledWith('<div><a href="https://www.kunde.example">Seite</a></div>!')
})

test('opens the tools of a link with a tap, but not when a finger begins to scroll there', async () => {
  open('<div><a href="https://kunde.example">Seite</a></div>')
  const link = document.querySelector('[contenteditable] a')!
  const tools = () => document.querySelector('.jodit-popup')
  const press = (type: string) => {
    link.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }))
    return new Promise((resolve) => setTimeout(resolve, 200))
  }
  await press('touchstart')
  expect(tools()).toBeNull()
  await press('click')
  expect(tools()).not.toBeNull()
})
