import { expect, it, vi } from 'vitest'
import { mergeRefs, remToPx, setNativeInputValue } from './dom.ts'
import { splitFileName } from './files.ts'
import { invariant } from './invariant.ts'
import { rememberEach } from './remember.ts'
import {
  isHtmlEmpty,
  isUuid,
  mailMarkup,
  NIL_UUID,
  plainMailToHtml,
  randomUuid,
  sortByFullName,
  transliterateUmlauts,
} from './text.ts'
import { splitAtAddresses, webAddress } from './webAddress.ts'

it('invariant throws with its message', () => {
  expect(() => invariant(0, 'x')).toThrow(/^InvariantError: x$/)
  expect(() => invariant(false)).toThrow(/^InvariantError$/)
})

it.each([
  ['a.b.pdf', 'a.b', 'pdf'],
  ['README', 'README', ''],
  ['Ende.', 'Ende', ''],
  [undefined, '', ''],
])('splits the file name %s', (fileName, name, extension) =>
  expect(splitFileName(fileName)).toEqual({ name, extension }),
)

it('checks, sorts and converts texts', () => {
  expect(isUuid(NIL_UUID)).toBe(true)
  expect(isUuid(`{${NIL_UUID}}`)).toBe(false)
  expect(isUuid(randomUuid())).toBe(true)
  expect(transliterateUmlauts('Größe Ä')).toBe('Groesse Ae')
  expect(['<p>&nbsp; </p>', '<img src="x">', '', null].map(isHtmlEmpty)).toEqual([true, true, true, true])
  expect(isHtmlEmpty('<p>ja</p>')).toBe(false)
  const people = [{ name: 'Meier', firstName: 'Anna' }, { name: 'meier' }, { name: 'Abt', firstName: null }]
  expect(sortByFullName(people).map(({ name }) => name)).toEqual(['Abt', 'meier', 'Meier'])
})

it('measures and fills elements of a page', () => {
  document.body.style.fontSize = '15px'
  expect(remToPx('0.3')).toBe(4)
  const input = document.createElement('input')
  const heard = vi.fn()
  input.addEventListener('input', heard)
  setNativeInputValue(input, 'neu')
  expect(input.value).toBe('neu')
  expect(heard).toHaveBeenCalledOnce()
  const box = { current: null }
  mergeRefs(box, undefined, heard)(input)
  expect(box.current).toBe(input)
  expect(heard).toHaveBeenLastCalledWith(input)
})

it.each([
  ['https://a.example/x', 'https://a.example/x'],
  [' www.a.example ', 'https://www.a.example'],
  ['ftp://a.example/f.pdf', 'ftp://a.example/f.pdf'],
  ['javascript:alert(1)', undefined],
  ['C:\\Akten\\a.pdf', undefined],
  ['Akten/a.pdf', undefined],
  [null, undefined],
])('the stored link %s becomes the address %s', (text, address) => expect(webAddress(text)).toBe(address))

it.each([
  ['(siehe https://a.example/x).', 'https://a.example/x'],
  ['https://a.example/Pumpe_(Technik)!', 'https://a.example/Pumpe_(Technik)'],
  ['https://a.example/(a)/b), c', 'https://a.example/(a)/b'],
  ['https:// (leer)', undefined],
  ['(www.a.example)', 'www.a.example'],
  ['anna@www.a.example', undefined],
])('finds the address in "%s"', (text, address) => {
  expect(splitAtAddresses(text).find(({ href }) => href)?.part).toBe(address)
})

it('shows plain mails with links, tabs and blanks', () => {
  expect(mailMarkup('Menge\t 3  Stück\nSiehe https://kunde.example/?a=1&b="2".')).toBe(
    '<div style="white-space: pre-wrap">Menge\t 3  Stück<br>Siehe <a href="https://kunde.example/?a=1&amp;b=">https://kunde.example/?a=1&amp;b=</a>"2".</div>',
  )
  expect(mailMarkup('Anna <anna@kunde.example>')).toContain('Anna &lt;anna@kunde.example&gt;')
  expect(mailMarkup('<p>Hallo</p>')).toBe('<p>Hallo</p>')
  expect(plainMailToHtml('Im Feld <b> steht')).toContain('Im Feld &lt;b&gt; steht')
})

it('rememberEach returns the same result for an object until another argument changes', () => {
  const [one, other] = [{ id: 1 }, { id: 2 }]
  const cardOf = rememberEach(({ id }: { id: number }, isMovable: boolean) => ({ id, isMovable }))
  const first = cardOf(one, false)
  expect(cardOf(other, false)).toEqual({ id: 2, isMovable: false })
  expect(cardOf(one, false)).toBe(first)
  expect(cardOf(one, true)).toEqual({ id: 1, isMovable: true })
})
