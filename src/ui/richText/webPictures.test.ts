import { expect, it, test } from 'vitest'
import {
  hasHiddenPictures,
  hideWebPictures,
  readSheet,
  showWebPictures,
  webPicturesIn,
  withWebPictures,
} from './webPictures.ts'

const server = 'https://server.example'
const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body
const hidden = (html: string) => {
  const body = parse(html)
  hideWebPictures(body, server)
  return body
}

test.each([
  '<img alt="Logo" src="https://spy.example/1.gif">',
  '<img srcset="/a.png 1x, https://spy.example/2.gif 2x">',
  String.raw`<img src="\\spy.example/3.gif">`,
  '<img src="https://">',
  '<video src="//spy.example/4.mp4" poster="//spy.example/4.gif"></video>',
  '<table background="//spy.example/5.gif"></table>',
  '<p style="background: url(http://spy.example/6.gif) var(--x,)">x</p>',
  '<p style="background: var(--x); --x: url(https://spy.example/7.gif)">x</p>',
  String.raw`<p style="background: u\72l(https://spy.example/8.gif)">x</p>`,
  '<p style="content: image-set(&quot;https://spy.example/9.gif&quot; 1x)">x</p>',
  '<p style="background: image-set(&quot;data:,x&quot; 9x, &quot;https://spy.example/10.gif&quot; 1x)">x</p>',
])('hides %s and restores it for storing', (html) => {
  const body = hidden(html)
  expect(hasHiddenPictures(body)).toBe(true)
  expect(body.innerHTML).not.toMatch(/ (src|srcset|background|poster|style)="[^"]*spy/)
  expect(withWebPictures(body.innerHTML)).toBe(html)
})

test.each([
  'p { background: url(https://spy.example/1.gif) }',
  String.raw`p { background: \75rl(https://spy.example/2.gif) }`,
  'p { background: image-set("https://spy.example/3.gif" 1x) }',
  'p { --x: url(//spy.example/4.gif); background: var(--x) }',
  '@media all { p { background: url(https://spy.example/5.gif) } }',
  'p { background: url("https://spy.example/6.gif',
])('removes the picture from the style sheet %s', (css) => {
  const { styles, hides } = readSheet(`h1 { color: red } ${css}`, false)
  expect(styles).toMatch(/^h1 \{ ?color: red;? ?\}/)
  expect(styles).not.toContain('spy')
  // The parser of these tests drops some of them.
  expect(hides).toBe(readSheet(css, true).styles.includes('spy'))
})

it('shows pictures of the text itself and of the signed-in server', () => {
  const html =
    '<img src="https://server.example/api/file/1"><img src="data:image/gif;base64,R0=">' +
    '<p style="background: url(data:image/gif;base64,R0=)">x</p>'
  expect(hidden(html).innerHTML).toBe(html)
})

it('removes embedded pictures without calling them pictures from the web', () => {
  const html = '<img src="cid:logo@1"><table background="cid:paper@1"></table>'
  const body = hidden(html)
  expect(body.querySelector('[src], [background]')).toBeNull()
  expect(hasHiddenPictures(body)).toBe(false)
  expect(withWebPictures(body.innerHTML)).toBe(html)
})

it('keeps the other styles, and what the user changes in the meantime', () => {
  const body = hidden('<p style="color: red; background-image: url(https://spy.example/1.gif)"><img src="//spy/2">')
  const [text, picture] = [body.querySelector('p')!, body.querySelector('img')!]
  expect(text.getAttribute('style')).toBe('color: red;')
  text.style.color = 'green'
  picture.src = 'https://server.example/new'
  const stored = withWebPictures(body.innerHTML)
  expect(stored).toMatch(/style="color: green; background-image: url\((&quot;)?https:\/\/spy.example\/1.gif/)
  expect(stored).toContain('<img src="https://server.example/new">')
})

it("shows only the pictures of the user's own texts", () => {
  const logo = '<img src="https://musterwerk.example/logo.png?a=1&amp;b=2">'
  const own = webPicturesIn(`<div>${logo}</div>`, server)
  const body = hidden(`${logo}<img src="https://spy.example/1.gif">`)
  showWebPictures(body, (address) => own.has(address))
  expect(body.innerHTML).toContain(logo)
  expect(hasHiddenPictures(body)).toBe(true)
})
