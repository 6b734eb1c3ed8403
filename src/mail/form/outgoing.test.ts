/*
 * Checks what happens to the HTML of a mail between quoting, editing, storing and sending. The
 * functions are chained as in use: quoteOf wraps an earlier mail, outgoingText prepares the
 * result, withFilingMarks appends hidden markers, and splitDraft takes a stored draft apart again.
 * Several cases feed one output into the next step, because the markers have to survive these
 * passes character by character.
 */
import { expect, it } from 'vitest'
import { earlierText, quoteOf, splitDraft } from '../templater/emailText.ts'
import { filingMarks, outgoingText, unfilledMarks, withFilingMarks } from './outgoing.ts'

const mark = '<span class="textmarke" data-item="kunde.name" data-name="TEXTMARK.X">Kunde / Name</span>'

it('removes comments, scripts and tokens from an outgoing mail', () => {
  const written =
    '<!doctype html><!--[if mso]><p>Office</p><![endif]--><!-- Notiz --><p style="font-size: 12pt; font-family: Arial">Hallo</p>' +
    '<script>x()</script><img src="https://server.example/api/file/1?auth=geheim&amp;size=2">'
  const left = outgoingText(written)
  expect(left).toContain('<p style="font-size: 12pt; font-family: Arial">Hallo</p>')
  // The parameter after the token has to move up to the question mark: "?auth=geheim&size=2"
  // becomes "?size=2", not "?&size=2".
  expect(left).toContain('src="https://server.example/api/file/1?size=2"')
  expect(left).not.toMatch(/Office|Notiz|script|geheim|<!/)
})

it('keeps the markers for filing replies unchanged through several replies', () => {
  const marks = filingMarks({ id: 12, project: { id: 7 } }, 4711)
  expect(marks).toBe(
    '\n<div style="display:none;" id="tnw-ticket4711|12">&nbsp;</div>\n<div style="display:none;" id="tnw-project4711|7">&nbsp;</div>',
  )
  expect(filingMarks({ id: 12 }, 4711)).not.toContain('project')
  // Two rounds of quoting and sending, so the markers are parsed and written out again twice.
  const answered = outgoingText(quoteOf({ bodyHtml: outgoingText(quoteOf({ bodyHtml: `<p>Hallo</p>${marks}` })) }))
  expect(answered).toContain(marks)
})

it('disables text marks in a quoted mail and keeps its sender readable', () => {
  // The upper case and the space before the equals sign are still valid HTML, but a plain text
  // search for data-item= would miss this attribute.
  const quote = quoteOf({
    from: '"Anna" <anna@muster.example>',
    subject: 'A < B',
    bodyHtml: `<p>Hallo</p>${mark.replace('data-item', 'DATA-ITEM ')}`,
  })
  expect(quote).toContain('"Anna" &lt;anna@muster.example&gt;')
  expect(quote).toContain('A &lt; B')
  expect(quote).toContain('data-item-disabled="kunde.name"')
  // Two marks with the same label are reported once, and the renamed attribute in the quote no
  // longer counts as unfilled.
  expect(unfilledMarks(mark + mark)).toEqual(['Kunde / Name'])
  expect(unfilledMarks(quote)).toEqual([])
  // Here bodyHtml holds plain text, where the address in angle brackets would otherwise be parsed
  // as a tag and vanish.
  expect(quoteOf({ bodyHtml: 'Von <anna@muster.example>\nGruß' })).toContain('&lt;anna@muster.example&gt;<br>Gruß')
  expect(quoteOf({ bodyHtml: '', body: 'Ohne Formate\r\nGruß' })).toContain('Ohne Formate<br>Gruß')
})

it('keeps the parameters of foreign links', () => {
  // The address has no "/api/" in it, so its auth parameter is not taken for the user's token.
  const link = '<a href="https://shop.example/?auth=1&amp;b=2">Shop</a>'
  expect(outgoingText(`<p>${link}</p>`)).toContain(link)
})

it('adds the markers to a draft only once', () => {
  const marks = filingMarks({ id: 12, project: { id: 7 } }, 4711)
  const saved = withFilingMarks(outgoingText('<p>Hallo</p>'), marks)
  expect(saved).toContain(marks)
  expect(withFilingMarks(outgoingText(saved), marks)).toBe(saved)
  // Without markers the default is an empty text, which any text contains, so nothing is appended.
  expect(withFilingMarks('<p></p>')).toBe('<p></p>')
})

it('keeps the markers of a draft when the user replaces its text', () => {
  const marks = filingMarks({ id: 12, project: { id: 7 } }, 4711)
  const draft = splitDraft(withFilingMarks(outgoingText('<p>Hallo</p>'), marks))
  expect(draft).toMatchObject({ bodyHtml: outgoingText('<p>Hallo</p>'), filingMarks: marks })
  expect(withFilingMarks('<p>Vorlage</p>', draft.filingMarks)).toBe(`<p>Vorlage</p>${marks}`)
  const answer = quoteOf({ bodyHtml: `<p>Hallo</p>${marks}` })
  expect(splitDraft(answer), 'those in a quoted mail stay there').toMatchObject({ bodyHtml: answer, filingMarks: '' })
})

it('lets the user edit their own text when they send a very long mail again', () => {
  const quote = quoteOf({ bodyHtml: '<p>Messwert</p>'.repeat(20_000) })
  const { earlier, longQuote } = earlierText({ bodyHtml: `<p>Danke!</p>${quote}` }, true)
  expect(earlier).toBe('<p>Danke!</p>')
  // Comparing to a boolean keeps a failure from printing two texts of more than 300,000
  // characters.
  expect(longQuote === quote).toBe(true)
})

it('keeps a very long text without a quoted mail out of the editor, also after it was stored', () => {
  const repeated = earlierText({ bodyHtml: `<p>${'Messwert '.repeat(30_000)}</p>` }, true)
  expect(repeated.earlier).toBeUndefined()
  const { bodyHtml, longQuote } = splitDraft(`<p>Danke!</p>${outgoingText(repeated.longQuote!)}`)
  expect(bodyHtml).toBe('<p>Danke!</p>')
  // The s flag lets the dot match line breaks between the hidden rule and the text.
  expect(longQuote).toMatch(/^<hr [^>]*display: none.*Messwert/s)
})
