import { expect, test } from 'vitest'
import { maskPath } from './openMask.tsx'
import type { OpenMaskRequest } from './screens.tsx'

test.each<[string, OpenMaskRequest, string]>([
  ['/customers', { entity: 'customer', id: 8 }, '/customers/details/customer/8'],
  ['/customers/5/details/contact/5', { entity: 'contact', id: 8 }, '/customers/5/details/contact/8'],
  ['/more/entity/offer/details/3', { entity: 'offer', id: 0 }, '/more/entity/offer/details/0'],
  ['/more/entity/offer/details/3', { entity: 'contract' }, '/more/entity/offer/details/contract/new'],
  ['/more/entity/document(Plan)', { entity: 'document', id: 7 }, '/more/entity/document(Plan)/details/7'],
  [
    '/home/details/offer/3',
    { entity: 'contract', template: { entity: 'offer', id: 3 }, openTab: 'notes', params: { a: '1', b: '' } },
    '/home/details/contract/new?template=offer%3A3&openTab=notes&a=1',
  ],
])('over %s a form opens at its own address', (path, request, address) => expect(maskPath(path, request)).toBe(address))
