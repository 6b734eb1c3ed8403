/*
 * Checks how signatures are exchanged around the user's own lines, and how long mails are kept out
 * of the editor or cut for display.
 */
import { expect, it, test } from 'vitest'
import { beginningOf, earlierText, signedWith } from './emailText.ts'

/**
 * Drops inline styles, so that only structure and text are compared.
 */
const plain = (html: string) => html.replaceAll(/ style="[^"]*"/g, '')
const signature = '<p>Viele Grüße</p><p><b>Anna</b><br>Tel. 12</p>'

test.each([
  ['nothing of their own', signature, '', ''],
  ['a line below it', `${signature}<div>PS: Bis Montag</div>`, '', '<div>PS: Bis Montag</div>'],
  ['a line above it', `<p>Bis Montag!</p>${signature}`, '<p>Bis Montag!</p>', ''],
  ['text in a line', signature.replace('12', '13'), '', '<p><b>Anna</b><br>Tel. 13</p>'],
  ['a picture', `${signature}<div><img src="a.png"></div>`, '', '<div><img src="a.png"></div>'],
  ['only formats', signature.replace('<p>Viele Grüße</p>', '<p><i>Viele</i>\nGrüße</p>'), '', ''],
  ['another text', '<p>Otto</p>', '<p>Otto</p>', ''],
])('another signature replaces the previous one, in which the user has written %s', (_, previous, above, below) => {
  const mail = (signed: string) => `<div>Hallo</div>${signed}<hr class="quoted-mail"><p>Zitat</p>`
  const old = mail(`<div class="signature">${previous}</div>`)
  // Two known signatures, joined by a rule as in `insertedSignature`. Whole lines are compared, so
  // "Otto" does not match "Otto Kern" and counts as the user's.
  const inserted = `<p>Otto Kern</p><hr>${signature}`
  expect(plain(signedWith(old, '<p>Service</p>', inserted))).toBe(
    mail(`${above}<div class="signature"><p>Service</p></div>${below}`),
  )
  expect(plain(signedWith(old, '', inserted))).toBe(mail(above + below))
})

it('does not put a mail into the editor that its style sheet makes long', () => {
  // The rule has 723 characters. The mail itself has under 4,000, but copying the rule into 300
  // paragraphs exceeds the limit of 200,000.
  const rule = `font-family: ${'Arial, '.repeat(100)}sans-serif`
  const { earlier, longQuote } = earlierText(
    { bodyHtml: `<style>p { ${rule} }</style>${'<p>Neu</p>'.repeat(300)}` },
    false,
  )
  expect(earlier).toBeUndefined()
  expect(longQuote).toContain('<style>')
})

test.each([`<style>p { ${'color: red; '.repeat(9000)} }</style>`, `<!-- ${'<p>'.repeat(30_000)} -->`])(
  'the beginning of a long mail is text, not the styles or comments before it',
  (before) => {
    // Both prefixes exceed 50,000 characters, so they must go before the cut. The cut then ends in
    // "<p>Neu</", and dropping the broken tag leaves 49,998.
    const beginning = beginningOf(`${before}<p>Hallo</p>${'<p>Neu</p>'.repeat(9000)}`)
    expect(beginning).toMatch(/^<p>Hallo<\/p>/)
    expect(beginning.length).toBeLessThanOrEqual(50_000)
  },
)
