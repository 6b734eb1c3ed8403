import { afterEach, expect, test } from 'vitest'
import { addPreviewStyles } from './previewStyles.ts'

afterEach(() => document.documentElement.removeAttribute('data-theme'))

test('a preview has the ink of the theme, before a text and inside the head of a document', () => {
  expect(addPreviewStyles({ value: '<p>a</p>', zoom: 110 })).toMatch(
    /^<!--.*zoom: 1\.1 .*color: black.*<\/style><p>a<\/p>$/s,
  )
  document.documentElement.dataset.theme = 'dark'
  const shown = addPreviewStyles({ value: '<html><head><title>$&</title></head><body>a</body></html>' })
  expect(shown).toMatch(/^<html><head><!--.*color: white.*<\/style><title>\$&<\/title>/s)
})

test.each([
  ['<p style="font-family: Calibri">', '<p style="font-family: Calibri, sans-serif">'],
  [`<p style="font-family: 'Calibri'; color: red">`, '<p style="font-family: Calibri, sans-serif; color: red">'],
  ['<p style="font-family: Calibri, serif">', '<p style="font-family: Calibri, serif">'],
  ['<font face="Calibri">', '<font face="Calibri, sans-serif">'],
])('Calibri has another font to fall back on: %s', (value, expected) => {
  expect(addPreviewStyles({ value })).toContain(`</style>${expected}`)
})
