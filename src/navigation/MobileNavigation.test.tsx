/*
 * Checks which item of the bar is marked for a page, and where the files item leads. The real
 * `RoutesMetaProvider` runs, while the user, the avatar, the screens and the visibility are
 * mocked. Paths start with the tenant segment `/t-1`, as in the program.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, it, vi } from 'vitest'
import { RoutesMetaProvider, useRoutesMeta } from '../ui/screens/routesMeta.tsx'
import { MobileNavigation } from './MobileNavigation.tsx'

vi.mock('../core/user.tsx', () => ({ useUser: () => undefined }))
vi.mock('../ui/look/UserAvatar.tsx', () => ({ UserAvatar: () => null }))
// Every path has a screen here, so no item is hidden.
vi.mock('../ui/screens/screens.tsx', () => ({ useScreens: () => ({ hasScreen: () => true }) }))
vi.mock('../ui/screens/mobileNavigationVisibility.tsx', () => ({
  useMobileNavigationVisibility: () => ({ visible: true }),
}))

// `/customers/12` belongs to the files item, and `/more/entity/task` falls back to `/more`.
// `/search` lies under no path of the bar, so nothing may be marked.
it.each([
  ['/home', 'Home'],
  ['/projects', 'Akten'],
  ['/customers/12', 'Akten'],
  ['/more/calendar', 'Kalender'],
  ['/more/entity/task', 'Control Center'],
  ['/more/profile', 'Profil'],
  ['/search', undefined],
])('on %s marks %s', (path, name) => {
  render(
    <MemoryRouter initialEntries={[`/t-1${path}`]}>
      <RoutesMetaProvider>
        <MobileNavigation />
      </RoutesMetaProvider>
    </MemoryRouter>,
  )
  // Unmarked links have no `aria-current` at all, so the filter keeps just the marked ones.
  const marked = screen.getAllByRole('link').filter((link) => link.getAttribute('aria-current'))
  expect(marked.map(({ textContent }) => textContent)).toEqual(name ? [name] : [])
})

it.each([
  ['/more/calendar', '/projects'],
  ['/suppliers', '/suppliers'],
])('on %s leads from a project to %s', (path, href) => {
  // Sets the latest section from inside the provider, as an opened project would. It decides the
  // link on the calendar page, but on `/suppliers` the current section wins.
  const Project = () => {
    const { setRouteState } = useRoutesMeta()
    return <button type="button" onClick={() => setRouteState('projects', 4)} />
  }
  render(
    <MemoryRouter initialEntries={[`/t-1${path}`]}>
      <RoutesMetaProvider>
        <Project />
        <MobileNavigation />
      </RoutesMetaProvider>
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button'))
  expect(screen.getByRole('link', { name: 'Akten' }).getAttribute('href')).toBe(href)
})
