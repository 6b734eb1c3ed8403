import { expect, test } from 'vitest'
import { readQuery } from './EntityMaskRoute.tsx'

test('reads the template, tab and parameters of a form from the query', () => {
  const read = (query: string) => readQuery(new URLSearchParams(query))
  expect(read('template=project:4&openTab=notes&foo=1')).toEqual({
    template: { entity: 'project', id: '4' },
    openTab: 'notes',
    params: { foo: '1' },
  })
  for (const malformed of ['template=project', 'template=:4', 'template=project:', ''])
    expect(read(malformed).template).toBeUndefined()
})
