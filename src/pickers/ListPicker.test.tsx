import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { createOpenEntries, OpenEntriesContext } from '../ui/fields/openEntry.ts'
import { PickerTargetButton } from '../ui/fields/PickerTargetButton.tsx'
import { BusinessPartnerPicker } from './BusinessPartnerPicker.tsx'
import { CategoryClassPicker } from './CategoryClassPicker.tsx'
import { CompanyCategoriesPicker } from './CategoryTreePicker.tsx'
import { CityPicker } from './CityPicker.tsx'
import { CountryPicker } from './CountryPicker.tsx'
import { type Category, companyCategories } from './categoryClasses.ts'
import { FixedDataPicker, type PickerProps } from './FixedDataPicker.tsx'
import { GroupPicker, type GroupRecord, GroupsPicker } from './GroupPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import { PickerPopover } from './PickerPopover.tsx'
import { PostalCodePicker } from './PostalCodePicker.tsx'
import { RecordPicker } from './RecordPicker.tsx'
import { UnansweredSearches } from './unansweredSearch.tsx'
import { WorkStatusPicker } from './WorkStatusPicker.tsx'

let session: TestSession
const onChange = vi.fn()
beforeAll(async () => {
  session = await startTestSession({ customers: 400 })
})
afterAll(() => session.stop())
beforeEach(() => void onChange.mockClear())
afterEach(() => session.sandbox.faults.clear())

const customers: PickerProps = {
  entity: 'customer',
  data: { id: null, name: null, number: null },
  filterBy: ['name', 'number'],
  sortBy: 'name',
  renderItemContent: ({ name }) => <span>{name}</span>,
}

async function open(picker: React.ReactNode) {
  const { wrapper: Session } = session
  const page = render(
    <Session>
      <SettingsProvider>{picker}</SettingsProvider>
    </Session>,
  )
  await waitFor(() => expect(names().length).toBeGreaterThan(0))
  return { ...page, user: userEvent.setup() }
}
const openCustomers = (props: PickerProps = {}) =>
  open(<ListPicker {...(customers as Required<typeof customers>)} onChange={onChange} {...props} />)

const names = () => screen.queryAllByRole('option').map((row) => row.textContent ?? '')
const search = () => screen.getByRole('combobox')
it('shows the results of the last search, even if earlier answers arrive later', async () => {
  const { user } = await openCustomers()
  session.sandbox.faults.add({ on: 'getKunden', delay: 300 })
  await user.type(search(), 'b')
  await user.type(search(), 'usch')
  await waitFor(() => expect(names()[0]).toMatch(/busch/i))
  await new Promise((resolve) => setTimeout(resolve, 350))
  expect(names().every((name) => /busch/i.test(name))).toBe(true)
})

it('takes Enter for the first result of the typed text, not for the previous list', async () => {
  const { user } = await openCustomers()
  session.sandbox.faults.add({ on: 'getKunden', delay: 100, times: 5 })
  await user.type(search(), 'busch{Enter}')
  expect(onChange).not.toHaveBeenCalled()
  await waitFor(() => expect(onChange).toHaveBeenCalledOnce())
  expect(onChange.mock.lastCall![0].name).toMatch(/busch/i)
  expect(search()).toHaveProperty('value', '')
})

it('takes the item whose whole name or number was typed, not the first that contains it', async () => {
  const countries = await open(<CountryPicker value={null} onChange={onChange} />)
  await countries.user.keyboard('CH{Enter}')
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ shortName: 'CH' })))
  countries.unmount()

  const rates = ['17', '7'].map((name) => ({ id: name, name }))
  const short = await open(<FixedDataPicker dataSet={rates} onChange={onChange} />)
  await short.user.keyboard('7 %{Enter}')
  expect(onChange).toHaveBeenLastCalledWith(rates[1])
  short.unmount()

  const terms = ['14 Tage 2 % Skonto, 30 Tage netto', '30 Tage netto'].map((name) => ({ id: name, name }))
  const colleagues = ['Huber Daniela', 'Norbert Huber'].map((name) => ({ id: name, name }))
  const named = await open(<FixedDataPicker layout="advanced" dataSet={colleagues} onChange={onChange} />)
  await named.user.keyboard('Huber N{Enter}')
  expect(onChange).toHaveBeenLastCalledWith(colleagues[1])
  named.unmount()
  const beginning = await open(<FixedDataPicker layout="advanced" dataSet={terms} onChange={onChange} />)
  await beginning.user.keyboard('30 Tage{Enter}')
  expect(onChange).toHaveBeenLastCalledWith(terms[1])
  beginning.unmount()

  // Each word is in another field.
  const contact = session.sandbox
    .store(1)
    .all('contact')
    .find(({ vorname, name }) => vorname && name)!
  const fields = { entity: 'contact', data: { id: null, name: null, firstName: null }, sortBy: 'name' } as const
  const people = await open(
    <ListPicker
      {...(customers as Required<typeof customers>)}
      {...fields}
      filterBy={['name', 'firstName']}
      onChange={onChange}
    />,
  )
  await people.user.keyboard(`${contact.vorname} ${contact.name}{Enter}`)
  const { vorname: firstName, name } = contact
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ firstName, name })))
  people.unmount()

  // Hundreds of numbers contain it, so it is not among the first results.
  const last = session.sandbox.store(1).all('customer').at(-1)!
  session.sandbox.controls.put('customer', { code: last.code, name: 'Zuletzt', nummer: '10' })
  const { user } = await openCustomers()
  await user.keyboard('10{Enter}')
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Zuletzt' })))
})

it('takes a typed item with Tab and goes on, although more could be chosen', async () => {
  const { wrapper: Session } = session
  const openEntries = createOpenEntries()
  render(
    <Session>
      <SettingsProvider>
        <OpenEntriesContext value={openEntries}>
          <PickerPopover
            picker={<ListPicker {...(customers as Required<typeof customers>)} multiple onChange={onChange} />}
          >
            {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Kunden" onClick={onClick} />}
          </PickerPopover>
        </OpenEntriesContext>
        <input aria-label="Titel" />
      </SettingsProvider>
    </Session>,
  )
  const user = userEvent.setup()
  await user.click(await screen.findByRole('button', { name: 'Kunden' }))
  await user.keyboard('busch{Tab}Probe')
  await waitFor(() =>
    expect(onChange).toHaveBeenLastCalledWith([expect.objectContaining({ name: expect.stringMatching(/busch/i) })]),
  )
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Probe')
  expect(document.querySelector('[role=combobox]')).toBeNull()

  // Nothing is typed, so Tab only goes on.
  await user.click(screen.getByRole('button', { name: 'Kunden' }))
  await user.keyboard('{Tab}Neu')
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Neu')

  // The second name is typed before the first one is found.
  await user.click(screen.getByRole('button', { name: 'Kunden' }))
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 5 })
  await user.keyboard('weber{Enter}vogel{Tab}')
  const both = [/weber/i, /vogel/i].map((name) => expect.objectContaining({ name: expect.stringMatching(name) }))
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(both))
  await waitFor(() => expect(document.querySelector('[role=combobox]')).toBeNull())
  session.sandbox.faults.clear()

  // Two more names are confirmed before the first one is found. Then Tab ends the list.
  await user.click(screen.getByRole('button', { name: 'Kunden' }))
  session.sandbox.faults.add({ on: 'getKunden', delay: 100, times: 9 })
  await user.keyboard('weber{Enter}vogel{Enter}busch{Enter}')
  const all = [...both, expect.objectContaining({ name: expect.stringMatching(/busch/i) })]
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(all))
  await user.keyboard('{Tab}')
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
  expect(document.querySelector('[role=combobox]')).toBeNull()
  session.sandbox.faults.clear()

  // The user closes the list before the answer.
  await user.click(screen.getByRole('button', { name: 'Kunden' }))
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 5 })
  await user.keyboard('koch{Enter}{Escape}')
  await waitFor(() =>
    expect(onChange).toHaveBeenLastCalledWith([expect.objectContaining({ name: expect.stringMatching(/koch/i) })]),
  )
  await waitFor(() => expect(document.querySelector('[role=combobox]')).toBeNull())
  session.sandbox.faults.clear()

  await user.click(screen.getByRole('button', { name: 'Kunden' }))
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 2 })
  await user.keyboard('zzyx{Tab}')
  expect(await openEntries.settle(), 'a save would lack the item').toBe(false)
})

it('makes the choices of a closed filter that the user has confirmed before their answer', async () => {
  const filter = (isOpen: boolean) => (
    <session.wrapper>
      <SettingsProvider>
        <UnansweredSearches>
          {isOpen && <ListPicker {...(customers as Required<typeof customers>)} multiple onChange={onChange} />}
        </UnansweredSearches>
      </SettingsProvider>
    </session.wrapper>
  )
  const { rerender } = render(filter(true))
  await waitFor(() => expect(names().length).toBeGreaterThan(0))
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 9 })
  await userEvent.keyboard('weber{Enter}vogel{Enter}')
  rerender(filter(false))
  expect(onChange).not.toHaveBeenCalled()
  const chosen = [/weber/i, /vogel/i].map((name) => expect.objectContaining({ name: expect.stringMatching(name) }))
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(chosen), { timeout: 3000 })
  expect(document.querySelector('[role=combobox]')).toBeNull()
})

it('tells of its closing after the typed item is chosen', async () => {
  const onClose = vi.fn()
  function Customers() {
    const [chosen, choose] = useState<{ name: string }[]>([])
    return (
      <PickerPopover
        picker={<ListPicker {...(customers as Required<typeof customers>)} multiple value={chosen} onChange={choose} />}
        onClose={() => onClose(chosen.map(({ name }) => name))}
      >
        {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Kunden" onClick={onClick} />}
      </PickerPopover>
    )
  }
  const { wrapper: Session } = session
  render(
    <Session>
      <SettingsProvider>
        <Customers />
      </SettingsProvider>
    </Session>,
  )
  const user = userEvent.setup()
  await user.click(await screen.findByRole('button', { name: 'Kunden' }))
  await user.keyboard('busch')
  await waitFor(() => expect(names()[0]).toMatch(/busch/i))
  await user.keyboard('{Tab}')
  expect(onClose.mock.calls).toEqual([[[expect.stringMatching(/busch/i)]]])
})

it('begins the next search with the letters typed after Enter', async () => {
  const { user } = await openCustomers({ multiple: true })
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 5 })
  await user.type(search(), 'busch{Enter}be')
  await waitFor(() => expect(onChange).toHaveBeenCalledOnce())
  expect(onChange.mock.lastCall![0]).toEqual([expect.objectContaining({ name: expect.stringMatching(/busch/i) })])
  expect(search()).toHaveProperty('value', 'be')
  await waitFor(() => expect(names()[0]).toMatch(/be/i))
})

it.each([
  ['busch', '{Enter}{Tab}', /^Busch.+Kunde$/, true],
  ['xyz', '{Enter}{Tab}', /^xyzKundeNichts gefunden$/, false],
  // The surname contains the letters, too.
  ['Wagner AG', '{Tab}', /^Wagner AGKundeNichts gefunden$/, false],
  ['busch', '{Tab}', /^Busch.+Kunde$/, true],
])('closes before "%s" is answered on %s, and the result follows', async (typed, keys, result, isValid) => {
  const openEntries = createOpenEntries()
  function Form() {
    const [customer, setCustomer] = useState<{ name: string }>()
    return (
      <OpenEntriesContext value={openEntries}>
        <PickerPopover
          picker={<ListPicker {...(customers as Required<typeof customers>)} value={customer} onChange={setCustomer} />}
        >
          {({ ref, onClick }) => (
            <PickerTargetButton ref={ref} label="Kunde" value={customer?.name} onClick={onClick} />
          )}
        </PickerPopover>
        <input aria-label="Titel" />
      </OpenEntriesContext>
    )
  }
  const { wrapper: Session } = session
  render(
    <Session>
      <SettingsProvider>
        <Form />
      </SettingsProvider>
    </Session>,
  )
  const user = userEvent.setup()
  const field = await screen.findByRole('button', { name: 'Kunde' })
  await user.click(field)
  await waitFor(() => expect(names().length).toBeGreaterThan(0))
  session.sandbox.faults.add({ on: 'getKunden', delay: 300, times: 5 })
  await user.keyboard(typed + keys)
  const shown = () => field.parentElement!.textContent
  expect([shown(), openEntries.stateOf()]).toEqual([`${typed}Kunde`, 'coming'])
  const isSettled = openEntries.settle()
  await user.keyboard('Probe')
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Probe')

  await waitFor(() => expect(document.querySelector('[role=combobox]')).toBeNull())
  expect(shown()).toMatch(result)
  expect(await isSettled).toBe(isValid)
  expect(openEntries.all()).toEqual(
    isValid ? [] : [expect.objectContaining({ label: 'Kunde', text: typed, mistake: 'Nichts gefunden' })],
  )
  if (isValid) return
  // The search continues with the last text, until the user removes it.
  await user.click(field)
  await user.keyboard('{Control>}a{/Control}qqq{Tab}')
  await waitFor(() => expect(shown()).toBe('qqqKundeNichts gefunden'))
  await user.click(field)
  expect(search()).toHaveProperty('value', 'qqq')
  await user.keyboard('{Control>}a{/Control}{Delete}{Tab}')
  expect([shown(), openEntries.stateOf()]).toEqual(['Kunde', undefined])
})

it.each([
  ['ho{Tab}', 'HochPriorität'],
  ['Dringend{Tab}', 'DringendPrioritätNichts gefunden'],
  // Enter keeps the list open, so that the user can correct the text.
  ['Dringend{Enter}hoch{Enter}{Tab}', 'HochPriorität'],
])('takes "%s" for an item of a short list, or keeps it', async (keys, result) => {
  const priorities = ['Niedrig', 'Normal', 'Hoch'].map((name) => ({ id: name, name }))
  function Field() {
    const [priority, setPriority] = useState(priorities[1])
    return (
      <PickerPopover picker={<FixedDataPicker dataSet={priorities} value={priority} onChange={setPriority} />}>
        {({ ref, onClick }) => (
          <PickerTargetButton ref={ref} label="Priorität" value={priority?.name} onClick={onClick} />
        )}
      </PickerPopover>
    )
  }
  const { wrapper: Session } = session
  render(
    <Session>
      <SettingsProvider>
        <Field />
      </SettingsProvider>
    </Session>,
  )
  const field = await screen.findByRole('button', { name: /Priorität/ })
  await userEvent.click(field)
  await userEvent.keyboard(keys)
  expect(field.parentElement!.textContent).toBe(result)
})

it('finds several items of a short list by their letters, one after the other', async () => {
  const priorities = ['Niedrig', 'Normal', 'Hoch'].map((name) => ({ id: name, name }))
  const { user } = await open(<FixedDataPicker multiple dataSet={priorities} onChange={onChange} />)
  await user.keyboard('hoch{Enter}niedrig{Enter}')
  expect(onChange).toHaveBeenLastCalledWith([priorities[2], priorities[0]])
})

it('can be used with the keyboard alone', async () => {
  const { user } = await openCustomers()
  expect(document.activeElement).toBe(search())
  const [, second, third] = names()
  await user.keyboard('{ArrowUp}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}')
  expect(screen.getByText(third!).closest('[data-active]')).toBeTruthy()
  await user.keyboard('{ArrowUp}{Enter}')
  expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ name: second }))
})

it('shows a search field when the user types into a short list, and refuses disabled items', async () => {
  const items = ['A (1)', 'B+C', 'b'].map((name, id) => ({ id, name }))
  const fixedDataSet = { data: items }
  const { user } = await openCustomers({ fixedDataSet, disabledItemsIds: ['1'] })
  expect(screen.queryByRole('combobox')).toBeNull()
  await user.keyboard('b+')
  expect(search()).toHaveProperty('value', 'b+')
  expect(names()).toEqual(['B+C'])
  await user.keyboard('{Enter}')
  expect(onChange).not.toHaveBeenCalled()
})

it('keeps several items in the order of their choice, and types on after one is removed', async () => {
  const { user } = await openCustomers({ multiple: true })
  const [first, second, third] = names()
  await user.click(screen.getByText(third!))
  await user.click(screen.getByText(first!))
  await user.click(screen.getByText(second!))
  await user.click(screen.getByRole('button', { name: `Entfernen: ${first}` }))
  expect(onChange.mock.lastCall![0].map(({ name }: { name: string }) => name)).toEqual([third, second])
  await user.keyboard('b')
  expect(search()).toHaveProperty('value', 'b')
})

it('shows the chosen record first, and clears it on a second click', async () => {
  const value = { id: '399', name: 'kept by the form' }
  const { user } = await openCustomers({ value })
  expect(names()[0]).toBe('kept by the form')
  expect(names().filter((name) => name === names()[0])).toHaveLength(1)
  await user.click(screen.getByText('kept by the form'))
  expect(onChange).toHaveBeenLastCalledWith(null)
})

it('keeps the chosen record after a tap on a phone, which only clears it with its cross', async () => {
  const { user } = await openCustomers({ value: { id: '399', name: 'chosen' } })
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  await user.click(screen.getByText('chosen'))
  expect(onChange).not.toHaveBeenCalled()
  await user.click(document.querySelector('[data-deselect]')!)
  expect(onChange).toHaveBeenLastCalledWith(null)
  vi.unstubAllGlobals()
})

it('keeps the chosen record if the user searches for it and clicks it', async () => {
  const [chosen] = session.sandbox.store(1).all('customer')
  const { user } = await openCustomers({ value: { id: chosen!.code, name: chosen!.name } })
  await user.keyboard(String(chosen!.nummer))
  await waitFor(() => expect(names()).toHaveLength(1))
  await user.click(screen.getByRole('option'))
  expect(onChange).not.toHaveBeenCalled()
})

it('follows changes of its value', async () => {
  const picker = (value: object | null) => {
    const { wrapper: Session } = session
    return (
      <Session>
        <SettingsProvider>
          <ListPicker {...(customers as Required<typeof customers>)} value={value} />
        </SettingsProvider>
      </Session>
    )
  }
  const chosen = () => screen.queryAllByRole('option', { selected: true }).map((row) => row.textContent)
  const { rerender } = render(picker({ id: '7' }))
  await waitFor(() => expect(names().length).toBeGreaterThan(1))
  await userEvent.click(screen.getAllByRole('option')[2]!)
  expect(chosen()).toEqual([names()[2]])
  rerender(picker(null))
  expect(chosen()).toEqual([])
})

it('keeps a value that was filled in while the picker was open when the user clicks it', async () => {
  const picker = (value: object | null) => (
    <session.wrapper>
      <SettingsProvider>
        <CityPicker value={value} postalCodeFilter="30159" onChange={onChange} />
      </SettingsProvider>
    </session.wrapper>
  )
  const { rerender } = render(picker(null))
  const city = await screen.findByRole('option', { name: 'Hannover' })
  rerender(picker({ id: 'Hannover', city: 'Hannover' }))
  expect(city.getAttribute('aria-selected')).toBe('true')
  await userEvent.click(city)
  expect(onChange).not.toHaveBeenCalled()
})

it('shows that a search has failed, and can repeat it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { user } = await openCustomers()
  session.sandbox.faults.add({ on: 'getKunden', code: 'INTERNAL_SERVER_ERROR' })
  await user.type(search(), 'm')
  await user.click(await screen.findByRole('button', { name: 'Erneut versuchen' }))
  await waitFor(() => expect(names()[0]).toMatch(/m/i))
})

it('accepts the typed name of a city when the search fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { user } = await open(<CityPicker canWriteValue onChange={onChange} />)
  session.sandbox.faults.add({ on: 'getCities', code: 'INTERNAL_SERVER_ERROR' })
  await user.type(search(), 'Entenhausen{Enter}')
  await waitFor(() => expect(onChange).toHaveBeenCalledWith({ id: 'Entenhausen', city: 'Entenhausen' }))
})

it('completes the beginning of a city, and keeps a whole or unknown name', async () => {
  const { user } = await open(<CityPicker canWriteValue onChange={onChange} />)
  for (const [typed, city] of [
    ['Hannov', 'Hannover'],
    ['Ulm', 'Ulm'],
    ['Hannoverland', 'Hannoverland'],
  ]) {
    await user.clear(search())
    await user.type(search(), `${typed}{Enter}`)
    await waitFor(() => expect(onChange).toHaveBeenLastCalledWith({ id: city, city }))
  }
})

it('keeps a typed postal code from abroad', async () => {
  const { user } = await open(<PostalCodePicker onChange={onChange} />)
  await user.type(search(), '8010{Enter}')
  await waitFor(() => expect(onChange).toHaveBeenCalledWith({ id: '8010', postalCode: '8010' }))
})

it("offers the company's own records first, unless the whole name of another one is typed", async () => {
  const all = await openCustomers()
  await all.user.type(search(), 'busch')
  await waitFor(() => expect(names().every((name) => /busch/i.test(name))).toBe(true))
  const [other, own] = names()
  all.unmount()

  const { user } = await openCustomers({ offeredFirst: [{ name: { $eq: own! } }] })
  expect(names()[0]).toBe(own)
  expect(names().filter((name) => name === own)).toHaveLength(1)
  await user.type(search(), 'busch{Enter}')
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ name: own })))
  await user.type(search(), `${other}{Enter}`)
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ name: other })))
})

it('loads more records when the user reaches the end of the list', async () => {
  // The window is high enough for all rows.
  vi.stubGlobal('innerHeight', 6000)
  await openCustomers({ maxItems: 110 })
  await waitFor(() => expect(names().length).toBeGreaterThan(100))
  expect(new Set(names()).size).toBeGreaterThan(90)
  vi.unstubAllGlobals()
})

it('offers recently chosen partners before the user types, on the tab of the chosen partner', async () => {
  const first = await open(<BusinessPartnerPicker onChange={onChange} />)
  const [, second, third] = names()
  await first.user.click(screen.getByText(nameIn(second)))
  await first.user.click(screen.getByText(nameIn(third)))
  first.unmount()

  const { user } = await open(<BusinessPartnerPicker onChange={onChange} />)
  await waitFor(() => expect(names()).toEqual([third, second]))
  await user.type(search(), 'a')
  await waitFor(() => expect(names().length).toBeGreaterThan(2))
})
/** Removes the number after the name. */
const nameIn = (row = '') => row.replace(/\d+$/, '')

it('does not confuse a supplier with the chosen customer of the same id', async () => {
  const [supplier] = session.sandbox.store(1).all('supplier')
  const chosen = { __typename: 'Kunde', id: supplier!.code, name: 'Gewählt' }
  const { user } = await open(<BusinessPartnerPicker value={chosen} onChange={onChange} />)
  await user.click(screen.getByRole('tab', { name: 'Lieferant' }))
  await user.keyboard(String(supplier!.name))
  await user.click(await screen.findByText(String(supplier!.name)))
  expect(onChange).toHaveBeenLastCalledWith(expect.objectContaining({ __typename: 'Lieferant', id: supplier!.code }))
})

it('finds a supplier without a click on their tab, and chooses them on an early Enter', async () => {
  const [supplier] = session.sandbox.store(1).all('supplier')
  const { user } = await open(<BusinessPartnerPicker onChange={onChange} />)
  const shownTab = () => screen.getByRole('tab', { selected: true }).textContent
  await user.keyboard('Niemand & Söhne')
  await screen.findByText('Nichts gefunden')
  expect(shownTab()).toBe('Kunde')
  await user.clear(search())
  session.sandbox.faults.add({ on: 'getLieferanten', delay: 200, times: 5 })
  await user.keyboard(`${supplier!.nummer}{Enter}`)
  const found = expect.objectContaining({ __typename: 'Lieferant', id: supplier!.code })
  await waitFor(() => expect(onChange).toHaveBeenLastCalledWith(found))
  expect(onChange).toHaveBeenCalledOnce()
  expect(shownTab(), 'the next search begins with the customers').toBe('Kunde')
})

it('excludes one company, but not the other with the same id', async () => {
  const [supplier] = session.sandbox.store(1).all('supplier')
  const customer = session.sandbox.store(1).get('customer', supplier!.code)!
  const { user } = await open(<BusinessPartnerPicker except={{ __typename: 'Lieferant', id: supplier!.code }} />)
  await user.type(search(), String(customer.name))
  await screen.findByText(String(customer.name))
  await user.click(screen.getByRole('tab', { name: 'Lieferant' }))
  await user.clear(search())
  await user.type(search(), String(supplier!.name))
  await screen.findByText('Nichts gefunden')
})

const mailboxes = Array.from({ length: 7 }, (_, id) => ({ id: `box${id}`, name: `${id}@muster.example` }))

it.each<[string, PickerProps]>([
  ['from the server', {}],
  ['from memory', { entity: 'mailbox', fixedDataSet: { data: mailboxes } }],
])('filters by favourites, and shows an empty list if there are none, for items %s', async (_, source) => {
  const { user } = await openCustomers({ ...source, favorites: true })
  const [first] = names()
  const onlyFavorites = screen.getByRole('button', { name: 'Favoriten' })
  await user.click(onlyFavorites)
  await screen.findByText('Nichts gefunden')
  await user.click(onlyFavorites)
  await waitFor(() => expect(names()[0]).toBe(first))
  await user.click(screen.getByRole('button', { name: `Favoriten: ${first}` }))
  await user.click(onlyFavorites)
  await waitFor(() => expect(names()).toEqual([first]))
  expect(onChange).not.toHaveBeenCalled()
})

it('offers the values of a table column with the number of their rows', async () => {
  const inBerlin = [{ city: { $eq: 'Berlin' } }]
  await open(
    <ListPicker
      entity="priceGroup"
      multiple
      data={{ id: null, name: null }}
      filterBy="name"
      sortBy="name"
      renderItemContent={({ name }) => <span>{name}</span>}
      filterConfig={{
        parentEntityType: 'customer',
        field: 'priceGroup.id',
        // The column's own filter must not limit its values.
        filter: [...inBerlin, { 'priceGroup.id': { $in: [1] } }],
      }}
    />,
  )
  const rows = session.sandbox
    .store(1)
    .all('customer')
    .filter(({ ort }) => ort === 'Berlin')
  const counts = names().map((name) => Number(/\((\d+)\)$/.exec(name)?.[1]))
  expect(counts.length).toBeGreaterThan(1)
  expect(counts.reduce((sum, count) => sum + count, 0)).toBe(rows.length)
})

it('distinguishes customers and suppliers in the same column', async () => {
  const filterConfig = { parentEntityType: 'note', field: 'businessPartner.data.id' } as const
  const { user, unmount } = await open(<BusinessPartnerPicker filterConfig={filterConfig} onChange={onChange} />)
  await user.click(screen.getByRole('tab', { name: 'Lieferant' }))
  const suppliers = session.sandbox.store(1).all('supplier')
  await waitFor(() => expect(suppliers.some(({ name }) => names()[0]?.startsWith(String(name)))).toBe(true))
  await user.click(screen.getAllByRole('option')[0]!)
  const supplier = onChange.mock.lastCall![0]
  expect(supplier).toMatchObject({ __typename: 'Lieferant' })
  unmount()

  // The customer with the same id stays chosen.
  const value = [{ id: supplier.id, name: 'Gewählt', businessPartnerType: 'KUNDE' }]
  await open(<BusinessPartnerPicker multiple filterConfig={filterConfig} value={value} onChange={onChange} />)
  await user.click(screen.getByRole('tab', { name: 'Lieferant' }))
  await user.click(await screen.findByText(supplier.name))
  expect(onChange).toHaveBeenLastCalledWith([...value, expect.objectContaining(supplier)])
})

it('shows the names of companies that are nested deep in the records of a column', async () => {
  const field = 'businessPartnerContactCombined.businessPartner.data.id'
  const { user } = await open(<BusinessPartnerPicker filterConfig={{ parentEntityType: 'contract', field }} />)
  const customers = session.sandbox.store(1).all('customer')
  expect(customers.some(({ name }) => names()[0]?.startsWith(String(name)))).toBe(true)

  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.faults.add({ on: 'groupBy', code: 'INTERNAL_SERVER_ERROR' })
  await user.type(search(), 'a')
  await user.click(await screen.findByRole('button', { name: 'Erneut versuchen' }))
  await waitFor(() => expect(names()[0]).toMatch(/a/i))
})

it('only offers the status "postponed" for tickets that are already postponed', async () => {
  const { unmount } = await open(<WorkStatusPicker of="ticketStatus" value={{ id: 'OFFEN' }} />)
  expect(names()).toEqual(['Offen', 'In Bearbeitung', 'Erledigt'])
  unmount()
  await open(<WorkStatusPicker of="ticketStatus" value={{ id: 'ZURUECKGESTELLT' }} />)
  expect(names()).toHaveLength(4)
})

it('offers closed companies last, and Enter only chooses one that the user has moved to', async () => {
  const [living, closed] = session.sandbox.store(1).all('customer').slice(20, 22)
  session.sandbox.controls.put('customer', { code: living!.code, name: 'Zwilling offen', erloschen: 0 })
  session.sandbox.controls.put('customer', { code: closed!.code, name: 'Zwilling erloschen', erloschen: -1 })
  const { user } = await open(<BusinessPartnerPicker entities={['customer']} onChange={onChange} />)
  await user.type(search(), 'Zwilling')
  await waitFor(() =>
    expect(names().map((name) => name.split(/\d/)[0])).toEqual(['Zwilling offen', 'Zwilling erloschen']),
  )
  await user.type(search(), ' erl')
  await waitFor(() => expect(names()).toHaveLength(1))
  await user.keyboard('{Enter}')
  expect(onChange).not.toHaveBeenCalled()
  await user.keyboard('{ArrowDown}{Enter}')
  expect(onChange).toHaveBeenCalledOnce()
})

const GroupField = () => {
  const [group, setGroup] = useState<GroupRecord | null>(null)
  return (
    <PickerPopover picker={<GroupPicker entity="customerGroup" value={group} onChange={setGroup} />}>
      {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Auswahl" value={group?.name} onClick={onClick} />}
    </PickerPopover>
  )
}
const CategoryField = () => {
  const [chosen, choose] = useState<Category[]>([])
  const names = chosen.map(({ name }) => name).join(', ')
  return (
    <PickerPopover picker={<CategoryClassPicker value={chosen} onChange={choose} />}>
      {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Auswahl" value={names} onClick={onClick} />}
    </PickerPopover>
  )
}

it.each([
  ['priv{Tab}', GroupField, 'PrivatkundenAuswahl'],
  ['priv{Enter}{Tab}', GroupField, 'PrivatkundenAuswahl'],
  ['handwerk{Tab}', GroupField, 'HandwerkAuswahlUngültiger Wert.'],
  ['privx{Tab}', GroupField, 'privxAuswahlNichts gefunden'],
  ['silb{Tab}', CategoryField, 'SilberAuswahl'],
  ['silb{Enter}{Tab}', CategoryField, 'SilberAuswahl'],
  ['silbx{Tab}', CategoryField, 'silbxAuswahlNichts gefunden'],
])(
  'takes "%s" for a node of a tree, or keeps it, before and after the tree has arrived',
  async (keys, Field, result) => {
    const { wrapper: Session } = session
    for (const isEarly of [true, false]) {
      const request = Field === GroupField ? 'getKundenGruppen' : 'getKategorieKlassen'
      if (isEarly) session.sandbox.faults.add({ on: request, delay: 300 })
      const { unmount } = render(
        <Session>
          <Field />
          <input aria-label="Titel" />
        </Session>,
      )
      const field = await screen.findByRole('button', { name: 'Auswahl' })
      await userEvent.click(field)
      if (!isEarly) await screen.findAllByRole('treeitem')
      await userEvent.keyboard(`${keys}Probe`)
      await waitFor(() => expect(field.parentElement!.textContent).toBe(result))
      expect(screen.getByRole('textbox')).toHaveProperty('value', 'Probe')
      expect(screen.queryByRole('tree')).toBeNull()
      unmount()
    }
  },
)

it('adds no other category to the one that was clicked when the user clicks elsewhere', async () => {
  const { wrapper: Session } = session
  document.elementsFromPoint = () => []
  render(
    <Session>
      <PickerPopover picker={<CategoryClassPicker multiple onChange={onChange} />}>
        {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Auswahl" onClick={onClick} />}
      </PickerPopover>
    </Session>,
  )
  await userEvent.click(await screen.findByRole('button', { name: 'Auswahl' }))
  await userEvent.keyboard('wartung')
  await userEvent.click(await screen.findByRole('treeitem', { name: /Silber/ }))
  await userEvent.click(document.querySelector('.MuiBackdrop-root')!)
  expect(screen.queryByRole('tree')).toBeNull()
  expect(onChange).toHaveBeenCalledExactlyOnceWith([expect.objectContaining({ name: 'Silber' })])
})

it('adds a category again that was removed and is then typed once more', async () => {
  const { wrapper: Session } = session
  function Field() {
    const [value, setValue] = useState<Category[]>([])
    const change = (categories: Category[]) => {
      setValue(categories)
      onChange(categories.map(({ name }) => name))
    }
    return <CategoryClassPicker multiple value={value} onChange={change} />
  }
  render(
    <Session>
      <Field />
    </Session>,
  )
  await screen.findAllByRole('treeitem')
  await userEvent.keyboard('silber{Enter}')
  await userEvent.click(screen.getByRole('treeitem', { name: /Silber/ }))
  await userEvent.clear(screen.getByRole('searchbox'))
  await userEvent.keyboard('silber{Tab}')
  expect(onChange.mock.calls).toEqual([[['Silber']], [[]], [['Silber']]])
})

it.each([
  ['getKundenGruppen', () => <GroupsPicker entity="customerGroup" onChange={onChange} />],
  ['getKategorieKlassen', () => <CompanyCategoriesPicker prefilter={companyCategories.customer} />],
])('offers to try again if the choices of %s could not be loaded', async (request, picker) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.faults.add({ on: request, code: 'INTERNAL_SERVER_ERROR' })
  render(picker(), session)
  await userEvent.click(await screen.findByRole('button', { name: 'Erneut versuchen' }))
  expect(await screen.findAllByRole('treeitem')).not.toHaveLength(0)
})

it.each([
  ['busch', () => <ListPicker {...(customers as Required<typeof customers>)} onChange={onChange} />],
  ['priv', () => <GroupPicker entity="customerGroup" onChange={onChange} />],
  ['stutt', () => <CategoryClassPicker multiple onChange={onChange} />],
])('takes "%s" on Shift+Tab and returns to the previous field', async (typed, picker) => {
  const { wrapper: Session } = session
  render(
    <Session>
      <SettingsProvider>
        <input aria-label="Titel" />
        <PickerPopover picker={picker()}>
          {({ ref, onClick }) => <PickerTargetButton ref={ref} label="Auswahl" onClick={onClick} />}
        </PickerPopover>
      </SettingsProvider>
    </Session>,
  )
  await userEvent.click(await screen.findByRole('button', { name: 'Auswahl' }))
  await userEvent.keyboard(`${typed}{Shift>}{Tab}{/Shift}Probe`)
  await waitFor(() => expect(onChange).toHaveBeenCalledOnce())
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Probe')
})

it('searches a whole list without the server', async () => {
  const { user } = await open(<RecordPicker of="lookUp" vars={{ type: 'PROJEKT_TYPE' }} onChange={onChange} />)
  const request = vi.spyOn(window, 'fetch')
  await user.keyboard('intern pro')
  await new Promise((resolve) => setTimeout(resolve, 400))
  expect(request).not.toHaveBeenCalled()
  expect(names()).toEqual(['Internes Projekt'])
})
