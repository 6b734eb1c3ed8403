import { expect, test } from 'vitest'
import { addPreviewStyles } from './previewStyles.ts'

test('a preview has the text colour of the theme, in a fragment and in a whole document', () => {
  expect(addPreviewStyles({ value: '<p>a</p>', zoom: 110, theme: 'light' })).toMatch(
    /^<!--.*zoom: 1\.1 .*color: black.*<\/style><p>a<\/p>$/s,
  )
  const value = '<html><head><title>$&</title></head><body>a</body></html>'
  const shown = addPreviewStyles({ value, theme: 'dark' })
  expect(shown).toMatch(/^<html><head><!--.*color: white.*<\/style><title>\$&<\/title>/s)
})

test.each([
  ['<p style="font-family: Calibri">', '<p style="font-family: Calibri, sans-serif">'],
  [`<p style="font-family: 'Calibri'; color: red">`, '<p style="font-family: Calibri, sans-serif; color: red">'],
  ['<p style="font-family: Calibri, serif">', '<p style="font-family: Calibri, serif">'],
  ['<p style="font-family: Calibri Light">', '<p style="font-family: Calibri Light">'],
  ['<font face="Calibri">', '<font face="Calibri, sans-serif">'],
])('adds a fallback font to Calibri: %s', (value, expected) => {
  expect(addPreviewStyles({ value, theme: 'light' })).toContain(`</style>${expected}`)
})
