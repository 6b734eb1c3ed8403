import { expect, test } from 'vitest'
import { tabAddress } from './tabAddress.ts'

const server = 'https://server.example'

test.each([
  ['application/pdf', `${server}/api/file/1`, true],
  ['text/plain; charset=utf-8', `${server}/api/file/1`, true],
  ['image/png', `${location.origin}/api/file/1`, true],
  ['image/svg+xml', `${server}/api/file/1`, false],
  ['text/html', `${server}/api/file/1`, false],
  ['text/html', `${location.origin}/api/file/1`, false],
  ['application/xhtml+xml', `${server}/api/file/1`, false],
  [null, `${server}/api/file/1`, false],
  ['text/html', 'https://files.example/1', true],
  ['application/pdf', 'javascript:alert(1)', false],
])('a file of the type %s at %s opens in a tab: %s', (mimeType, fspUrl, opens) => {
  expect(tabAddress({ fspUrl, mimeType }, server)).toBe(opens ? fspUrl : undefined)
})
