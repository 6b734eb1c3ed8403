// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Defined by the calendar library. */
const foreign = /^--ec-/

test('style sheets use only defined variables, because browsers do not report unknown ones', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => /\.(css|tsx?)$/.test(name))
  const code = files.map((name) => readFileSync(`src/${name}`, 'utf8')).join('\n')
  const defined = new Set(Array.from(code.matchAll(/(--[\w-]+)'?:|'(--[\w-]+)'/g), ([, name, set]) => name ?? set))
  // A variable with a fallback may be undefined.
  const used = new Set(Array.from(code.matchAll(/var\((--[\w-]+)\)/g), ([, name]) => name!))
  expect([...used].filter((name) => !defined.has(name) && !foreign.test(name))).toEqual([])
})
