// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Set by the calendar's library. */
const foreign = /^--ec-/

test('every variable that a style sheet uses is defined: the browser says nothing of others', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => /\.(css|tsx?)$/.test(name))
  const code = files.map((name) => readFileSync(`src/${name}`, 'utf8')).join('\n')
  const defined = new Set(Array.from(code.matchAll(/(--[\w-]+)'?:|'(--[\w-]+)'/g), ([, name, set]) => name ?? set))
  // With a fallback it may be missing.
  const used = new Set(Array.from(code.matchAll(/var\((--[\w-]+)\)/g), ([, name]) => name!))
  expect([...used].filter((name) => !defined.has(name) && !foreign.test(name))).toEqual([])
})
