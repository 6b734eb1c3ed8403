import { describe, expect, it, test } from 'vitest'
import { applyInlineStyles, asSignature, disableTextmarks, replaceSignature, toApi, toEditor } from './emailHtml.ts'

const FONTS = 'font-size: 12pt; font-family: Calibri, sans-serif;'
const mark = (label: string) =>
  `<span class="textmarke fr-deletable blockinput" data-item="benutzer.telefon" data-name="TEXTMARK.USER_PHONE">${label}</span>`
const line = (content: string) => `<div style="${FONTS}">${content}</div>`

describe('text marks', () => {
  it.each([
    ['plain', line(`Tel. ${mark('Benutzer / Telefonnummer')} oder`)],
    ['within formats', line(`<b>${mark('Telefon')}</b>`)],
    ['with a bold label', line(mark('<b>Telefon</b>'))],
    ['with several formats', line(mark('<b><span style="color: red;">Telefon</span></b>'))],
    ['with a label of two formats', line(mark('<b>Tele<i>fon</i></b>'))],
    ['several', line(mark('<b>Telefon</b>') + mark('Telefon'))],
    ['disabled', line('<span class="x" data-item-disabled="a" data-name-disabled="b">Telefon</span>')],
    ['none', line('a &amp; b &lt;c&gt;') + line('<br>')],
  ])("%s survive the conversion to the server's form and back", (_, html) => {
    expect(toEditor(toApi(html))).toBe(html)
  })

  it('are directly around their label for the server, even if the label is bold', () => {
    expect(toApi(line(mark('Telefon')))).toBe(line(mark('Telefon')))
    expect(toApi(line(mark('<b>Telefon</b>')))).toContain(
      '<b><span class="api-cleanable textmarke" data-item="benutzer.telefon" data-name="TEXTMARK.USER_PHONE">Telefon</span></b>',
    )
    expect(toApi('<span fr-original-class="textmarke fr-deletable" data-item="a" data-name="b">A</span>')).toContain(
      'class="textmarke fr-deletable"',
    )
  })

  it.each([
    ['usual', mark('Telefon')],
    ['odd', '<SPAN CLASS=textmarke DATA-ITEM = "benutzer.telefon" data-name=x>Telefon</SPAN>'],
  ])('are disabled in a quoted mail with %s spelling', (_, html) => {
    const quoted = disableTextmarks(`${html}<div class="signature">A</div><div class="signature">B</div>`)
    expect(quoted).toContain('data-item-disabled="benutzer.telefon"')
    expect(quoted).not.toMatch(/data-(item|name)=/)
    expect(quoted).not.toContain('class="signature"')
    expect(toApi(quoted)).not.toContain('textmarke')
  })
})

test('a text without a font gets the font for mails', () => {
  expect(applyInlineStyles('a<p>b</p><div style="font-size: 10pt;">c</div>')).toBe(
    `a<p style="${FONTS}">b</p><div style="font-size: 10pt; font-family: Calibri, sans-serif;">c</div>`,
  )
  expect(applyInlineStyles('')).toBe('')
})

test('the hidden markers for filing replies are never changed', () => {
  const markers =
    '<div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>\n<div style="display:none;" id="tnw-project4711|8">&nbsp;</div>'
  for (const convert of [toApi, toEditor, applyInlineStyles, disableTextmarks]) expect(convert(markers)).toBe(markers)
})

test('removes empty lines at the top but keeps line breaks and pictures', () => {
  expect(
    toEditor('<p></p><p></p><p><br></p>a<br>b<img src="x.png"><div><hr></div>').replaceAll(/ style="[^"]*"/g, ''),
  ).toBe('<p><br></p>a<br>b<img src="x.png"><div><hr></div>')
})

test('a mail has one signature', () => {
  const body = line('Hallo')
  const signed = replaceSignature(body, 'Anna')
  expect(signed).toBe(body + asSignature('Anna'))
  expect(replaceSignature(signed, 'Otto')).toBe(body + asSignature('Otto'))
  expect(replaceSignature(signed, '')).toBe(body)
  expect(replaceSignature(body, '')).toBe(body + asSignature())
})
