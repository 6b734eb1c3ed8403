import { expect, it } from 'vitest'
import { htmlOf, isPlain, textOfHtml } from './plainHtml.ts'

it('gives back every text as it was typed', () => {
  for (const text of ['', 'a\nb', 'a\n\n', '\n a  b', '<b>"Tom" & Söhne</b> &amp;', 'a < b > c'])
    expect(textOfHtml(htmlOf(text))).toBe(text)
})

it('knows the lines of a text, and which one has formats to lose', () => {
  expect(textOfHtml('<p>Guten Tag,</p><p>anbei<br>wie besprochen</p>')).toBe('Guten Tag,\nanbei\nwie besprochen')
  expect([null, 'a<br>b', '<p>a</p>'].every(isPlain)).toBe(true)
  expect(['<p><b>a</b></p>', '<p style="color: red">a</p>', '<img src="x">'].some(isPlain)).toBe(false)
})
