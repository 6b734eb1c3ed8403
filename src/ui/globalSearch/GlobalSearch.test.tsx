import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { ScreensProvider } from '../screens/screens.tsx'
import { GlobalSearchField } from './GlobalSearchField.tsx'

let session: TestSession
const onElementSelected = vi.fn()
const screens = {
  masks: {},
  lists: {},
  startPath: '/',
  recordPath: (entity: string, id: number | string) => `/${entity}s/${id}`,
}

beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())
beforeEach(async () => {
  const { wrapper: Session } = session
  const last = [{ id: '7', number: '107', name: 'Zuletzt GmbH' }]
  render(
    <Session>
      <ScreensProvider screens={screens as never}>
        <GlobalSearchField lastUsedItemsMap={{ customer: last }} onElementSelected={onElementSelected} />
      </ScreensProvider>
    </Session>,
  )
  await screen.findByRole('button', { name: 'Suchen' })
})

const names = () => screen.queryAllByRole('option').map((row) => row.textContent)

it('opens with Ctrl+K and shows the last used companies', async () => {
  const user = userEvent.setup()
  await user.keyboard('{Control>}k{/Control}')
  expect(names()).toEqual(['Zuletzt GmbH107'])
  await user.keyboard('{Enter}')
  expect(onElementSelected).toHaveBeenLastCalledWith(expect.objectContaining({ id: '7' }), 'customer')
  await waitFor(() => expect(screen.queryByRole('combobox')).toBeNull())
})

it('finds companies by name and supports the arrow keys', async () => {
  const user = userEvent.setup()
  await user.click(screen.getByRole('button', { name: 'Suchen' }))
  await user.keyboard('ba')
  await waitFor(() => expect(names().length).toBeGreaterThan(1))
  expect(names().every((name) => /ba/i.test(name ?? ''))).toBe(true)
  const [first, second] = screen.getAllByRole('option')
  expect(first?.getAttribute('aria-selected')).toBe('true')
  await user.keyboard('{ArrowDown}')
  expect(second?.getAttribute('aria-selected')).toBe('true')
  expect(second?.getAttribute('href')).toMatch(/^\/t-1\/(customer|supplier)s\/\d+$/)
  await user.click(screen.getByRole('tab', { name: 'Lieferant' }))
  expect(within(screen.getByRole('listbox')).queryByRole('group', { name: 'Kunden' })).toBeNull()
})

it('Enter right after typing waits for the matching result; a contact opens in the file of their company', async () => {
  const user = userEvent.setup()
  const person = session.sandbox
    .store(1)
    .all('contact')
    .find(({ sdObjType }) => sdObjType === 'KUNDE')!
  await user.click(screen.getByRole('button', { name: 'Suchen' }))
  await user.keyboard(`${person.vorname} ${person.name}`)
  await waitFor(() => expect(screen.getAllByRole('option')[0]?.getAttribute('href')).toMatch(/s\/\d+\?contact=\d+$/))

  await user.clear(screen.getByRole('combobox'))
  await user.keyboard('gibt es nicht')
  expect((await screen.findByRole('status')).textContent).toBe('Nichts gefunden')

  const company = session.sandbox.store(1).all('customer')[3]!
  await user.clear(screen.getByRole('combobox'))
  await user.keyboard(`${company.name}{Enter}`)
  await waitFor(() => expect(onElementSelected.mock.lastCall?.[0].name).toBe(company.name))
})

it('names that begin with the typed text come before those that only have its words', async () => {
  const names = ['Pumpen Quarz', 'Die Quarz Pumpen', 'Quarz Pumpen']
  names.forEach((name, index) => session.sandbox.controls.put('customer', { code: 901 + index, name }))
  const user = userEvent.setup()
  await user.click(screen.getByRole('button', { name: 'Suchen' }))
  await user.keyboard('quarz pumpen')
  await waitFor(() => expect(screen.queryAllByRole('option').map((row) => row.textContent)).toHaveLength(3))
  expect(screen.getAllByRole('option').map((row) => row.textContent?.replace(/\d+$/, ''))).toEqual(names.toReversed())
})

it('says that the search has failed instead of showing nothing', async () => {
  const user = userEvent.setup()
  const company = session.sandbox.store(1).all('customer')[5]!
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.fault({ on: 'getKunden', status: 503, times: 2 })
  await user.click(screen.getByRole('button', { name: 'Suchen' }))
  await user.keyboard(String(company.name))
  const failure = await screen.findByText('Die Suche ist fehlgeschlagen.', undefined, { timeout: 5000 })
  session.sandbox.faults.clear()
  await user.click(screen.getByRole('button', { name: 'Erneut versuchen' }))
  await waitFor(() => expect(names()[0]).toContain(company.name))
  expect(failure.isConnected).toBe(false)
})
