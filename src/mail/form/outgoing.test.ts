import { expect, it } from 'vitest'
import { quoteOf } from '../templater/emailText.ts'
import { filingMarks, outgoingText, unfilledMarks, withoutWebPictures } from './outgoing.ts'

const mark = '<span class="textmarke" data-item="kunde.name" data-name="TEXTMARK.X">Kunde / Name</span>'

it('A mail leaves without comments, scripts and what lets others in', () => {
  const written =
    '<!doctype html><!--[if mso]><p>Office</p><![endif]--><!-- Notiz --><p style="font-size: 12pt; font-family: Arial">Hallo</p>' +
    '<script>x()</script><img src="https://server.example/api/file/1?auth=geheim&amp;size=2">'
  const left = outgoingText(written)
  expect(left).toContain('<p style="font-size: 12pt; font-family: Arial">Hallo</p>')
  expect(left).toContain('src="https://server.example/api/file/1?size=2"')
  expect(left).not.toMatch(/Office|Notiz|script|geheim|<!/)
})

it('The marks by which answers are filed survive an answer to the answer letter by letter', () => {
  const marks = filingMarks({ id: 12, project: { id: 7 } }, 4711)
  expect(marks).toBe(
    '\n<div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>\n<div style="display:none;" id="tnw-project4711|7">&nbsp;</div>',
  )
  expect(filingMarks({ id: 12 }, 4711)).not.toContain('project')
  const answered = outgoingText(quoteOf({ bodyHtml: outgoingText(quoteOf({ bodyHtml: `<p>Hallo</p>${marks}` })) }))
  expect(answered).toContain(marks)
})

it('What is quoted is not filled in, and who wrote it stays readable', () => {
  const quote = quoteOf({
    from: '"Anna" <anna@muster.example>',
    subject: 'A < B',
    bodyHtml: `<p>Hallo</p>${mark.replace('data-item', 'DATA-ITEM ')}`,
  })
  expect(quote).toContain('"Anna" &lt;anna@muster.example&gt;')
  expect(quote).toContain('A &lt; B')
  expect(quote).toContain('data-item-disabled="kunde.name"')
  expect(unfilledMarks(mark + mark)).toEqual(['Kunde / Name'])
  expect(unfilledMarks(quote)).toEqual([])
  expect(quoteOf({ bodyHtml: 'Von <anna@muster.example>\nGruß' })).toContain('&lt;anna@muster.example&gt;<br>Gruß')
})

it('Answering a mail loads none of its pictures from the web; whoever gets the answer sees them', () => {
  const own = '<img src="https://server.example/api/file/1">'
  const written = withoutWebPictures(
    `<p>Hallo</p><img src="https://spy.example/1.gif" alt="Logo">${own}`,
    'https://server.example',
  )
  expect(written).toContain(own)
  expect(written).not.toContain(' src="https://spy')
  expect(outgoingText(quoteOf({ bodyHtml: written }))).toContain('<img alt="Logo" src="https://spy.example/1.gif">')
})
