import { expect, test } from 'vitest'
import { printableHtml } from './pictures.ts'

const load = () => Promise.reject(new Error('gone'))

test.each([
  ['Guten <b>Tag</b>,<br>wie <i>besprochen</i>:', '<div>Guten <b>Tag</b>,<br>wie <i>besprochen</i>:</div>'],
  [
    '<p>Eins</p> <p>zwei</p>Und <b>drei</b><ul><li>a</li></ul>',
    '<p>Eins</p> <p>zwei</p><div>Und <b>drei</b></div><ul><li>a</li></ul>',
  ],
  [
    '<p class="x" data-pdfmake="{}" style="text:y;text-align:right;line-height:normal;width:50%">A</p>',
    '<p style="text-align:right">A</p>',
  ],
  [
    '<table width="200%"><tbody><tr><td colspan="2" width="9">A<img src="https://weg.example/b.png"></td></tr></tbody></table>',
    '<table><tbody><tr><td colspan="2">A</td></tr></tbody></table>',
  ],
])('keeps only printable parts of a text: %s', async (stored, printed) => {
  expect(await printableHtml(stored, { width: 495, load })).toBe(printed)
})
