/*
 * Checks how tenant paths are split and built, and then where links and buttons open in a browser,
 * on a phone and in the app. The last test takes one page through these three situations in order.
 * It draws the page again after each change, because the link decides on its target while it is
 * drawn.
 */
import { Capacitor } from '@capacitor/core'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation } from 'react-router'
import { expect, test, vi } from 'vitest'
import { parseTenantPath, SteadyNavigation, TenantLink, useOpenInNewTab, withTenantPath } from './tenant.tsx'

test('the first segment of a path is the tenant', () => {
  expect(parseTenantPath('/t-12/customers/details')).toEqual({ tenant: 12, restPath: '/customers/details' })
  expect(parseTenantPath('/t-12')).toEqual({ tenant: 12, restPath: '/' })
  // Without digits after "t-" the whole path is returned, and no tenant.
  for (const path of ['/customers', '/t-x/customers', '/']) expect(parseTenantPath(path)).toEqual({ restPath: path })
})

test('absolute paths get the tenant as a prefix, relative ones do not', () => {
  expect(withTenantPath('/home', 3)).toBe('/t-3/home')
  expect(withTenantPath({ pathname: '/home', search: '?a=1' }, 3)).toEqual({ pathname: '/t-3/home', search: '?a=1' })
  expect(withTenantPath('home', 3)).toBe('home')
  expect(withTenantPath('/home', null)).toBe('/home')
})

/**
 * No `TenantProvider` surrounds this page, so there is no active tenant and both targets name
 * their own. The heading shows the router's address, which makes navigation within the page
 * visible.
 */
function Page() {
  const open = useOpenInNewTab()
  return (
    <>
      <h1>{useLocation().pathname}</h1>
      <TenantLink to="/customers/5" tenant={2} target="_blank">
        Akte
      </TenantLink>
      <button type="button" onClick={() => open('/projects/7', 3)}>
        Projekt
      </button>
    </>
  )
}

/**
 * `SteadyNavigation` needs the router around it, and `useOpenInNewTab` needs its `navigate` as
 * soon as there are no tabs.
 */
const Router = ({ children }: { children: ReactNode }) => (
  <MemoryRouter>
    <SteadyNavigation>{children}</SteadyNavigation>
  </MemoryRouter>
)

test('links open in the same page on phones, and the phone app has no tabs at all', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const isApp = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(false)
  const { rerender } = render(<Page />, { wrapper: Router })
  await userEvent.click(screen.getByText('Projekt'))
  expect(opened).toHaveBeenCalledWith('/t-3/projects/7', '_blank', 'noopener')
  expect(screen.getByRole('link').getAttribute('target')).toBe('_blank')
  // Every media query now matches, so the screen counts as a phone.
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  rerender(<Page />)
  expect(screen.getByRole('link').getAttribute('target')).toBeNull()
  // Without the phone screen, only the missing tabs of the app can keep the link in the page.
  vi.unstubAllGlobals()

  isApp.mockReturnValue(true)
  rerender(<Page />)
  const title = () => screen.getByRole('heading').textContent
  await userEvent.click(screen.getByRole('link'))
  expect(title()).toBe('/t-2/customers/5')
  await userEvent.click(screen.getByText('Projekt'))
  expect(title()).toBe('/t-3/projects/7')
  // The single call is the one from the browser at the start. In the app, the link and the button
  // both used the router.
  expect(opened).toHaveBeenCalledOnce()
})
