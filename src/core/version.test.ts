// @vitest-environment node
import { expect, test } from 'vitest'
import { compareApiVersion, parseVersion } from './version.ts'

test.each([
  ['5.1.299.0', { satisfies: true, isLower: false, isGreater: false, isExact: true }],
  ['5.1.298.9', { satisfies: false, isLower: true, isGreater: false, isExact: false }],
  ['5.2.0.0', { satisfies: true, isLower: false, isGreater: true, isExact: false }],
  ['6.0.0.0', { satisfies: true, isLower: false, isGreater: true, isExact: false }],
])('compares server version %s with the minimum', (version, result) =>
  expect(compareApiVersion(version)).toEqual(result),
)

test.each(['5.1.300', '5.01.299.0', '5.1.299.x', '5.1.-1.0', ''])('"%s" is not a version', (text) =>
  expect(() => parseVersion(text)).toThrow(`Could not parse version string ${text}`),
)
