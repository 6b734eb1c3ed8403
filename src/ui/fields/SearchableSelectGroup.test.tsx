import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { SearchableSelectGroup, type SelectItem } from './SearchableSelectGroup.tsx'

const items = ['Berlin', 'Bremen', 'Ulm'].map((title, index) => ({ id: String(index), title }))
const fields = ['Ort', 'Straße', 'Haus'].map((label) => ({ name: label, label, items, onChange: vi.fn() }))
const buttons = () => screen.getAllByRole('button', { name: /^(Ort|Straße|Haus)/ }).map((button) => button.textContent)

it('shows each field when the previous one is filled, and clears the following ones', async () => {
  const user = userEvent.setup()
  render(<SearchableSelectGroup inputs={fields} />)
  expect(screen.getAllByRole('button', { name: /^(Ort|Straße|Haus)/ })).toHaveLength(1)
  for (const name of ['Ort', 'Straße', 'Haus']) {
    await user.click(screen.getByRole('button', { name: new RegExp(`^${name}`) }))
    await user.click(await screen.findByRole('button', { name: 'Ulm' }))
  }
  expect(buttons()).toHaveLength(3)
  expect(fields[2]?.onChange.mock.lastCall?.[0].target.value).toBe(JSON.stringify(items[2]))
  await user.click(screen.getAllByRole('button', { name: /leeren|löschen|clear/i })[0]!)
  expect(buttons()).toHaveLength(1)
  expect(fields[2]?.onChange.mock.lastCall?.[0].target.value).toBe('')
})

it('shows the results of the last search, even if earlier answers arrive later', async () => {
  const user = userEvent.setup()
  const answers: Record<string, (found: SelectItem[]) => void> = {}
  const onSearch = (_: string, text: string) => new Promise<SelectItem[]>((resolve) => (answers[text] = resolve))
  render(<SearchableSelectGroup inputs={[fields[0]!]} onSearch={onSearch} />)
  await user.click(screen.getByRole('button', { name: /^Ort/ }))
  await user.type(screen.getByRole('searchbox'), 'B')
  await waitFor(() => expect(answers.B).toBeDefined())
  await user.type(screen.getByRole('searchbox'), 'r')
  await waitFor(() => expect(answers.Br).toBeDefined())
  answers.Br?.([items[1]!])
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Berlin' })).toBeNull())
  answers.B?.([items[0]!])
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(screen.queryByRole('button', { name: 'Berlin' })).toBeNull()
  expect(screen.getByRole('button', { name: 'Bremen' })).toBeDefined()
})

it('Enter chooses the result of the typed text, even if the user types fast', async () => {
  const onItemSelect = vi.fn()
  const onSearch = (_: string, text: string, all: readonly SelectItem[]) =>
    all.filter(({ title }) => title.includes(text))
  render(<SearchableSelectGroup inputs={[fields[0]!]} onSearch={onSearch} onItemSelect={onItemSelect} />)
  const user = userEvent.setup()
  await user.tab()
  await user.keyboard('Ulm{Enter}')
  await waitFor(() => expect(onItemSelect).toHaveBeenCalledWith('Ort', items[2]))
})
