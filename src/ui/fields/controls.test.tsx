import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { CopyToClipboard } from '../buttons/CopyToClipboard.tsx'
import { RemoveButton } from '../buttons/iconButtons.tsx'
import { ContextMenu, ContextMenuDismissTrigger } from '../layers/ContextMenu.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'
import { CheckList } from '../lists/CheckList.tsx'
import { CollapsibleSection } from '../look/CollapsibleSection.tsx'
import { ThemeModeProvider, useThemeMode } from '../look/theme.tsx'
import { LabeledCheckbox } from './LabeledCheckbox.tsx'

const bubble = () => screen.queryByRole('tooltip')?.textContent

describe('Tooltip', () => {
  it('explains to mouse and keyboard users why a button is disabled', async () => {
    const onClick = vi.fn()
    render(<RemoveButton disabled onClick={onClick} />)
    const button = screen.getByRole('button', { name: 'Löschen' })
    await userEvent.hover(button)
    await screen.findByText(/nicht die entsprechenden Rechte/)
    await userEvent.unhover(button)
    expect(bubble()).toBeUndefined()
    await userEvent.click(button)
    expect(onClick).not.toHaveBeenCalled()
  })

  it('can open and close on tap', async () => {
    render(
      <Tooltip title="Keine Rechte" activateForDisabled={{ activeateOnClick: true }}>
        <button type="button" disabled>
          x
        </button>
      </Tooltip>,
    )
    const wrapper = screen.getByText('x').parentElement!
    fireEvent.click(wrapper)
    expect(bubble()).toBe('Keine Rechte')
    fireEvent.click(wrapper)
    expect(bubble()).toBeUndefined()
  })
})

it.each([
  ['/more/profile', '/more/profile'],
  ['mailto:a@b.example', 'mailto:a@b.example'],
  ['//elsewhere.example', '//elsewhere.example'],
  [undefined, undefined],
])('a button with the address %s', (href, expected) => {
  render(<BaseActionButton title="x" href={href} />, { wrapper: MemoryRouter })
  expect(screen.getByRole(href ? 'link' : 'button').getAttribute('href') ?? undefined).toBe(expected)
})

it('in a list, the check box adds an item and the name chooses it alone', async () => {
  const all = ['A', 'B', 'C'].map((name, id) => ({ id, name }))
  const onChange = vi.fn()
  render(<CheckList all={all} value={[all[0]!]} onChange={onChange} />)
  await userEvent.click(screen.getByRole('checkbox', { name: 'B' }))
  await userEvent.click(screen.getByRole('checkbox', { name: 'A' }))
  await userEvent.click(screen.getByRole('button', { name: 'C' }))
  expect(onChange.mock.calls).toEqual([[[all[0], all[1]]], [[]], [[all[2]]]])
})

it('a choice follows a new default', () => {
  const { rerender } = render(<LabeledCheckbox label="x" defaultChecked />)
  const checked = () => screen.getByRole<HTMLInputElement>('checkbox', { name: 'x' }).checked
  expect(checked()).toBe(true)
  rerender(<LabeledCheckbox label="x" defaultChecked={false} />)
  expect(checked()).toBe(false)
})

it('a section reports when it is collapsed, and keeps its input', async () => {
  const onToggled = vi.fn()
  render(
    <CollapsibleSection title="Adresse" defaultOpen onToggled={onToggled}>
      <input aria-label="Ort" />
    </CollapsibleSection>,
  )
  await userEvent.type(screen.getByLabelText('Ort'), 'Berlin')
  const toggle = screen.getByRole('button', { name: 'Adresse', expanded: true })
  await userEvent.click(toggle)
  expect(screen.queryByRole('textbox')).toBeNull()
  await userEvent.click(toggle)
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Berlin')
  expect(onToggled.mock.calls).toEqual([[true], [false], [true]])
})

it('Tab goes from field to field past the titles of open sections', async () => {
  render(
    <form>
      <CollapsibleSection title="Adresse" defaultOpen>
        <input aria-label="Ort" />
      </CollapsibleSection>
      <CollapsibleSection title="Postfach">
        <input aria-label="Nummer" />
      </CollapsibleSection>
    </form>,
  )
  const next = async () => {
    await userEvent.tab()
    return document.activeElement?.ariaLabel ?? document.activeElement?.textContent
  }
  expect([await next(), await next()]).toEqual(['Ort', 'Postfach'])
  await userEvent.keyboard(' ')
  expect(await next()).toBe('Nummer')
  await userEvent.tab({ shift: true })
  expect(document.activeElement).toBe(screen.getByLabelText('Ort'))
})

it('what is typed on the title of a closed section of a form replaces the text of its first field', async () => {
  const box = (
    <CollapsibleSection title="Postfach">
      <input aria-label="Nummer" defaultValue="4711" />
      <input aria-label="Ort" />
    </CollapsibleSection>
  )
  const { rerender } = render(<form>{box}</form>)
  await userEvent.tab()
  await userEvent.keyboard('80 12')
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Nummer' }))
  expect(document.activeElement).toHaveProperty('value', '80 12')

  // After a click, it must not replace anything: the user may mean another field.
  const texts = () => screen.getAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)
  for (const expected of [
    ['80 12', '3'],
    ['80 123', '3'],
  ]) {
    await userEvent.click(screen.getByRole('button', { name: 'Postfach' }))
    await userEvent.keyboard('3')
    expect(texts()).toEqual(expected)
  }

  // Elsewhere, letters can be the shortcuts of the page.
  rerender(box)
  await userEvent.tab()
  await userEvent.keyboard('8')
  expect(screen.queryByRole('textbox')).toBeNull()
})

it('a right click opens the innermost menu, and only marked entries close it', async () => {
  const entries = (
    <>
      <li>stays</li>
      <li className={ContextMenuDismissTrigger}>closes</li>
    </>
  )
  render(
    <ContextMenu content={<li>outer</li>}>
      <ContextMenu content={entries}>row</ContextMenu>
    </ContextMenu>,
  )
  fireEvent.contextMenu(screen.getByText('row'))
  expect(screen.queryByText('outer')).toBeNull()
  await userEvent.click(screen.getByText('stays'))
  await userEvent.click(screen.getByText('closes'))
  await vi.waitFor(() => expect(screen.queryByText('stays')).toBeNull())
})

it('"copied" stays until the last copy is a second old, and does not appear if copying fails', async () => {
  vi.useFakeTimers()
  const writeText = vi.fn(() => Promise.resolve())
  vi.stubGlobal('navigator', { clipboard: { writeText } })
  render(
    <CopyToClipboard value="7f3c">
      {({ copy, copied }) => (
        <button type="button" onClick={copy}>
          {copied ? 'copied' : 'copy'}
        </button>
      )}
    </CopyToClipboard>,
  )
  const button = screen.getByRole('button')
  const press = () => act(async () => button.click())
  const pass = (time: number) => act(async () => vi.advanceTimersByTime(time))
  await press()
  await pass(900)
  await press()
  await pass(900)
  expect(button.textContent).toBe('copied')
  await pass(100)
  expect(button.textContent).toBe('copy')
  writeText.mockRejectedValue(new Error('denied'))
  await press()
  expect(button.textContent).toBe('copy')
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe('theme', () => {
  beforeEach(() => localStorage.clear())
  const theme = () => document.documentElement.dataset.theme
  const Switch = () => {
    const { value, set } = useThemeMode()
    return (
      <button type="button" onClick={() => set('dark')}>
        {value}
      </button>
    )
  }

  it('is the user’s choice in all tabs, by default that of the system', async () => {
    // Two providers, as in the shell: both must have the same value.
    render(
      <ThemeModeProvider>
        <ThemeModeProvider>
          <Switch />
        </ThemeModeProvider>
      </ThemeModeProvider>,
    )
    expect([screen.getByRole('button').textContent, theme()]).toEqual(['auto', 'light'])
    await userEvent.click(screen.getByText('auto'))
    expect([localStorage.getItem('tarnwell.theme'), theme()]).toEqual(['dark', 'dark'])
    localStorage.setItem('tarnwell.theme', 'light')
    act(() => void window.dispatchEvent(new StorageEvent('storage')))
    expect(theme()).toBe('light')
  })

  it('cannot be changed without a provider', async () => {
    render(<Switch />)
    await userEvent.click(screen.getByRole('button'))
    expect(localStorage.getItem('tarnwell.theme')).toBeNull()
  })
})
