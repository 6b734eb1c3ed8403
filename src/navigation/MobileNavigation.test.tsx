import { render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, it, vi } from 'vitest'
import { RoutesMetaProvider } from '../ui/screens/routesMeta.tsx'
import { MobileNavigation } from './MobileNavigation.tsx'

vi.mock('../core/user.tsx', () => ({ useUser: () => undefined }))
vi.mock('../ui/look/UserAvatar.tsx', () => ({ UserAvatar: () => null }))
vi.mock('../ui/screens/screens.tsx', () => ({ useScreens: () => ({ hasScreen: () => true }) }))
vi.mock('../ui/screens/mobileNavigationVisibility.tsx', () => ({
  useMobileNavigationVisibility: () => ({ visible: true }),
}))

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
  const marked = screen.getAllByRole('link').filter((link) => link.getAttribute('aria-current'))
  expect(marked.map(({ textContent }) => textContent)).toEqual(name ? [name] : [])
})
