// @vitest-environment node
import { expect, it, vi } from 'vitest'
import type { LayoutDocument } from './database.ts'
import { parseLayout } from './storedLayouts.ts'

/**
 * The default type has to exist in `EntityByTypeName`. Otherwise the report expected below would
 * begin with W1 instead of W2.
 */
const widget = (id: number, entityTypeName = 'Notiz') => ({
  id,
  title: `W${id}`,
  config: { entities: [{ entityTypeName }] },
})
const parse = (layoutType: LayoutDocument['layoutType'], definition: unknown) =>
  parseLayout({ name: 'Standard', layoutType, definition: JSON.stringify(definition) } as LayoutDocument)

it.each([
  ['KUNDE', 5, { 'KUNDE-1': 2, 'KUNDE-2': 3 }],
  ['KUNDE', 1, { 'KUNDE-2': 1 }],
  ['LIEFERANT', 5, { 'LIEFERANT-1': 5 }],
  ['PROJEKT', 0, {}],
] as const)('divides an older layout (%s) of %d widgets into groups', (type, count, sizes) => {
  const widgets = Array.from({ length: count }, (_, id) => widget(id))
  // Half of 5 is rounded down, which gives 2 and 3. Half of 1 is 0, so the first group is empty
  // and dropped, and the other keeps its number 2.
  const groups = parse(type, widgets)!.definition
  expect(Object.fromEntries(groups.map(({ id, widgets: own }) => [id, own.length]))).toEqual(sizes)
  // Groups that are parsed again must keep their ids, names and widgets.
  expect(parse(type, groups)!.definition).toEqual(groups)
})

it('skips an unreadable layout but keeps one with an unknown kind of record', () => {
  const report = vi.spyOn(console, 'error').mockReturnValue()
  expect(parseLayout({ name: 'Kaputt', definition: '[{' } as LayoutDocument)).toBeUndefined()
  // This is valid JSON, but an object has no `filter`, so the error is caught like a syntax error.
  expect(parse('KUNDE', { no: 'list' })).toBeUndefined()
  expect(parse('LIEFERANT', [widget(1), widget(2, 'Raumschiff')])?.definition).toHaveLength(1)
  const groups = [
    { id: 'a', name: 'Leer' },
    { id: 'b', widgets: [widget(1)] },
  ]
  expect(parse('KUNDE', groups)?.definition.map(({ id }) => id)).toEqual(['b'])
  // The last call is still the one for Raumschiff, because the groups above contain only a known
  // type.
  expect(report).toHaveBeenLastCalledWith(expect.stringContaining('for Raumschiff (in Widget W2). Widgets'))
})
