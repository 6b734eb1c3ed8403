import { expect, test } from 'vitest'
import { maskPath, readQuery } from './EntityMaskRoute.tsx'

test('the query says from what a form starts', () => {
  const read = (query: string) => readQuery(new URLSearchParams(query))
  expect(read('template=project:4&openTab=notes&foo=1')).toEqual({
    template: { entity: 'project', id: '4' },
    openTab: 'notes',
    params: { foo: '1' },
  })
  for (const malformed of ['template=project', 'template=:4', 'template=project:', ''])
    expect(read(malformed).template).toBeUndefined()
})

test('the next form takes the place of the one that is open', () => {
  expect(maskPath('/customers/5/details/contact/5', { entity: 'contact', id: 8 })).toBe(
    '/customers/5/details/contact/8',
  )
  const copy = { entity: 'contract', template: { entity: 'offer', id: 3 }, params: { a: '1', b: '' } } as const
  expect(maskPath('/home/details/offer/3', copy)).toBe('/home/details/contract/new?template=offer%3A3&a=1')
})
