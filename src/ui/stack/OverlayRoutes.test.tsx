import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useLayoutEffect } from 'react'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, it, vi } from 'vitest'
import { SettingsContextProvider } from '../../core/settings/SettingsProvider.tsx'
import { SteadyNavigation } from '../../core/tenant.tsx'
import { LayerNavigation } from '../layers/layers.tsx'
import { OverlayRoutes } from './OverlayRoutes.tsx'
import { useOnEntityCreated, useStackRouteMatch } from './routes.ts'
import { useHistoryStack } from './StackProvider.tsx'

const RouteId = () => <output>{useStackRouteMatch()?.params.id}</output>

const Created = () => {
  const created = useOnEntityCreated(true)
  const { setObjectionListener, go } = useHistoryStack()
  return (
    <>
      <button
        type="button"
        onClick={() => {
          setObjectionListener(() => false)
          created(42, 'Müller')
        }}
      >
        save
      </button>
      <button type="button" onClick={() => void go({ title: 'above', view: <Created /> })}>
        add another record
      </button>
    </>
  )
}

let whileAppearing = () => {}
const Appearing = () => {
  useLayoutEffect(() => whileAppearing(), [])
  return null
}

const routes = [
  { route: '/customers/:customer/details/:subEntityType/:id', title: 'general', view: <RouteId /> },
  { route: '/customers/:customer/details/contact/:id', title: 'contact', view: <RouteId />, withBreadcrumbs: true },
  { route: '/customers/details/customer/:id', title: 'customer', view: <Created />, withBreadcrumbs: true },
  { route: '/customers/:customer/details/task/:id', title: 'task', view: <Appearing />, withBreadcrumbs: true },
  { route: '/search', title: 'search', view: 'search' },
]
const settings = { subscribe: () => () => {}, getValue: () => ({ user: new Map(), tenant: new Map() }) }
const onOverlayStateChanged = vi.fn()

/** Opens the first address directly, the others through links. */
async function visit(...paths: string[]) {
  history.replaceState(null, '', paths[0])
  const router = createBrowserRouter([
    {
      path: '*',
      element: (
        <SettingsContextProvider value={settings as never}>
          <SteadyNavigation>
            <LayerNavigation />
            <OverlayRoutes routes={routes} onOverlayStateChanged={onOverlayStateChanged} />
          </SteadyNavigation>
        </SettingsContextProvider>
      ),
    },
  ])
  render(<RouterProvider router={router} />)
  for (const path of paths.slice(1)) await act(() => router.navigate(path))
  return router
}
beforeEach(() => void onOverlayStateChanged.mockClear())

const close = () => userEvent.keyboard('{Escape}')
const closed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

it('opens the last matching route and updates it when the address changes', async () => {
  const router = await visit('/customers/7/details/contact/12')
  expect(screen.getByRole('dialog', { name: 'contact' }).textContent).toContain('12')
  await act(() => router.navigate('/customers/7/details/contact/13'))
  expect(screen.getByRole('status').textContent).toBe('13')
  expect(onOverlayStateChanged.mock.calls).toEqual([[true]])
})

it('closes immediately when the address changes', async () => {
  const router = await visit('/customers/7', '/customers/7/details/contact/12')
  await act(() => router.navigate(-1))
  await closed()
  expect(location.pathname).toBe('/customers/7')
})

it.each([
  ['the previous page, if there is one', ['/customers/7', '/customers/7/details/contact/12'], '/customers/7'],
  ['the page below, if the address was typed', ['/customers/7/details/contact/12'], '/customers/7'],
  ['the same address, if there is no page below', ['/search'], '/search'],
])('closing leads to %s', async (_, paths, expected) => {
  await visit(...paths)
  const before = history.length
  await close()
  await closed()
  await waitFor(() => expect(location.pathname).toBe(expected))
  expect(history.length).toBe(before)
})

it('opens again at the same address, which closing has not changed', async () => {
  const router = await visit('/search')
  await close()
  await closed()
  await act(() => router.navigate('/search'))
  expect(screen.getByRole('dialog', { name: 'search' })).toBeTruthy()
})

it('opens another form while the address of the closed one is still in the history', async () => {
  const router = await visit('/customers/7', '/customers/7/details/contact/12')
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  expect(location.pathname, 'the address changes later').toBe('/customers/7/details/contact/12')
  void router.navigate('/customers/7/details/contact/13')
  await waitFor(() => expect(screen.getByRole('dialog', { name: 'contact' }).textContent).toContain('13'))
  expect(location.pathname).toBe('/customers/7/details/contact/13')
  await act(() => router.navigate(-1))
  expect(location.pathname).toBe('/customers/7')
})

it('keeps a form that opens at the moment when the last one has slid out', async () => {
  const timers = vi.spyOn(globalThis, 'setTimeout')
  const router = await visit('/customers/7', '/customers/7/details/contact/12')
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' })
  await waitFor(() => expect(location.pathname).toBe('/customers/7'))
  const [hasSlidOut] = timers.mock.calls.findLast(([, delay]) => delay === 250)!
  whileAppearing = () => hasSlidOut()
  await act(() => router.navigate('/customers/7/details/task/1'))
  expect(screen.getByRole('dialog', { name: 'task' })).toBeTruthy()
})

it('ignores the second click of a double click on an element that has just appeared', async () => {
  await visit('/customers/7')
  const pressed = vi.fn()
  const add = (parent: Element, kind: string) => {
    const element = parent.appendChild(document.createElement(kind))
    element.onclick = pressed
    return element
  }
  const press = (first: Element, second: Element) => {
    pressed.mockClear()
    fireEvent.click(first, { detail: 1 })
    fireEvent.click(second, { detail: 2 })
    return pressed.mock.calls.length
  }
  const page = document.body.firstElementChild!
  const overPage = document.body.appendChild(document.createElement('div'))
  const [button, choice] = [add(page, 'button'), add(overPage, 'button')]
  expect(press(button, choice), 'an option that the first click has opened').toBe(1)
  expect(press(choice, button), 'a button below the form that the first click has closed').toBe(1)
  fireEvent.click(button, { detail: 1 })
  fireEvent.input(page)
  fireEvent.click(choice, { detail: 2 })
  expect(pressed, 'a click after typing').toHaveBeenCalledTimes(3)
  expect(press(button, button)).toBe(2)

  const [line, next] = [add(page, 'li'), add(page, 'li')]
  line.onclick = () => line.remove()
  expect(press(line, next), 'the next row after the first one was removed').toBe(0)
  expect(press(next, next)).toBe(2)
  overPage.remove()
})

it('keeps the address of a new record while another one is created above it', async () => {
  await visit('/customers/details/customer/new')
  await userEvent.click(screen.getByText('add another record'))
  await waitFor(() => expect(screen.getByRole('heading').textContent).toContain('above'))
  await userEvent.click(screen.getAllByText('save').at(-1)!)
  expect(location.pathname).toBe('/customers/details/customer/new')
})

it('updates the address after a record was created without asking whether to leave', async () => {
  await visit('/customers/details/customer/new')
  await userEvent.click(screen.getByText('save'))
  expect(location.pathname).toBe('/customers/details/customer/42')
  expect(screen.getByRole('heading').textContent).toContain('Müller')
})
