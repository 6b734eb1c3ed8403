import { expect, test } from 'vitest'
import { parseTenantPath, withTenantPath } from './tenant.tsx'

test('the first segment of a path names the tenant', () => {
  expect(parseTenantPath('/t-12/customers/details')).toEqual({ tenant: 12, restPath: '/customers/details' })
  expect(parseTenantPath('/t-12')).toEqual({ tenant: 12, restPath: '/' })
  for (const path of ['/customers', '/t-x/customers', '/']) expect(parseTenantPath(path)).toEqual({ restPath: path })
})

test('absolute paths get the tenant, others stay', () => {
  expect(withTenantPath('/home', 3)).toBe('/t-3/home')
  expect(withTenantPath({ pathname: '/home', search: '?a=1' }, 3)).toEqual({ pathname: '/t-3/home', search: '?a=1' })
  expect(withTenantPath('home', 3)).toBe('home')
  expect(withTenantPath('/home', null)).toBe('/home')
})
