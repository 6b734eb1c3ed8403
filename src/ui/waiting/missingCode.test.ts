import { expect, test } from 'vitest'
import { isMissingCode } from './missingCode.ts'

test.each([
  ['Chromium', 'Failed to fetch dynamically imported module: https://x.example/assets/a.js'],
  ['Firefox', 'error loading dynamically imported module: https://x.example/assets/a.js'],
  [
    'Firefox, if the server sends the page instead',
    'Loading module from “…” was blocked because of a disallowed MIME type (“text/html”).',
  ],
  ['Safari', 'Importing a module script failed.'],
  ['Safari, if the server sends the page instead', "'text/html' is not a valid JavaScript MIME type."],
  ['the build tool', 'Unable to preload CSS for /assets/a.css'],
])('recognizes a missing script by the message of %s', (_, message) => {
  expect(isMissingCode(new TypeError(message))).toBe(true)
  expect(isMissingCode(new TypeError('x is not a function'))).toBe(false)
})
