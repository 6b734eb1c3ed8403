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

test('gaps have one of the sizes that the tokens define, so that the same things stand equally far apart', () => {
  const sizes = Array.from(
    readFileSync('src/ui/look/tokens.css', 'utf8').matchAll(/--space\w+: (.*);/g),
    ([, size]) => size!,
  )
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.css'))
  const strays = files.flatMap((name) =>
    Array.from(readFileSync(`src/${name}`, 'utf8').matchAll(/^\s*(?:row-|column-)?gap: ([\w. ]+);/gm), ([, gap]) =>
      gap!.split(' ').every((size) => size === '0' || sizes.includes(size)) ? [] : `${name}: ${gap}`,
    ).flat(),
  )
  expect(strays).toEqual([])
})
