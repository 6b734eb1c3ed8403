import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type KeyboardEvent, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { DateInput } from '../fields/DateInput.tsx'
import { durationSections } from '../fields/durationSections.ts'
import { keepTyped } from '../fields/keepTyped.ts'
import { SectionInput } from '../fields/SectionInput.tsx'
import { startTypingAhead, useTypedAhead } from './useTypedAhead.ts'

test('a text typed while its form is loading may contain any character', async () => {
  document.execCommand = (_command, _showsUi, data = '') => {
    const field = document.activeElement as HTMLInputElement
    return fireEvent.input(field, { target: { value: field.value + data } })
  }
  let load = () => {}
  function Page() {
    const [isLoaded, setLoaded] = useState(false)
    load = () => setLoaded(true)
    useTypedAhead(true)
    return isLoaded && <input autoFocus />
  }
  startTypingAhead()
  await userEvent.paste('"Anna"')
  render(<Page />)
  await userEvent.keyboard(' <anna{AltGraph>}@{/AltGraph}firma.de>')
  act(load)
  await act(() => new Promise((written) => setTimeout(written)))
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('"Anna" <anna@firma.de>')
})

test('Enter comes after the text that was typed before it, even if the field has just received the focus', () => {
  document.execCommand = (_command, _showsUi, data = '') => {
    const field = document.activeElement as HTMLInputElement
    return fireEvent.input(field, { target: { value: field.value + data } })
  }
  let load = () => {}
  const confirmed: string[] = []
  function Page() {
    const [isLoaded, setLoaded] = useState(false)
    load = () => setLoaded(true)
    useTypedAhead(true)
    const confirm = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) =>
      key === 'Enter' && confirmed.push(currentTarget.value)
    return isLoaded && <input autoFocus onKeyDown={confirm} />
  }
  render(<Page />)
  act(load)
  for (const key of ['E', 'l', 'i', 'f', 'Enter']) fireEvent.keyDown(document.activeElement!, { key })
  expect(confirmed).toEqual(['Elif'])
})

test('Enter does not end the text while the clicked button of another form still has the focus', async () => {
  document.execCommand = (_command, _showsUi, data = '') => {
    const field = document.activeElement as HTMLTextAreaElement
    return fireEvent.input(field, { target: { value: field.value + data } })
  }
  render(
    <form>
      <button type="button">Antworten</button>
      <textarea />
    </form>,
  )
  screen.getByRole('button').focus()
  startTypingAhead()
  for (const key of ['J', 'a', 'Enter', '!']) fireEvent.keyDown(document.activeElement!, { key })
  const text = screen.getByRole<HTMLTextAreaElement>('textbox')
  text.focus()
  await act(() => new Promise((written) => setTimeout(written)))
  expect(text.value).toBe('Ja\n!')
})

test('what is typed after Tab reaches the next field', async () => {
  document.execCommand = (_command, _showsUi, data = '') => {
    const field = document.activeElement as HTMLInputElement
    return fireEvent.input(field, { target: { value: field.value + data } })
  }
  Element.prototype.checkVisibility = () => true
  let load = () => {}
  function Page() {
    const [isLoaded, setLoaded] = useState(false)
    load = () => setLoaded(true)
    useTypedAhead(true)
    return (
      isLoaded && (
        <form>
          <input autoFocus />
          <input />
          <input />
        </form>
      )
    )
  }
  render(<Page />)
  await userEvent.keyboard('Anna{Tab}{Tab}Der Termin')
  act(load)
  await act(() => new Promise((written) => setTimeout(written)))
  const values = screen.getAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)
  expect(values).toEqual(['Anna', '', 'Der Termin'])
})

test('Tab leads to the buttons of a question that opens before the form', async () => {
  function Page() {
    useTypedAhead(true)
    return (
      <div role="dialog" tabIndex={-1} ref={(view) => view?.focus()}>
        <button type="button">Aus Vorlage</button>
      </div>
    )
  }
  render(<Page />)
  await userEvent.keyboard('Brief{Tab}')
  expect(document.activeElement).toBe(screen.getByRole('button'))
})

test('a duration typed while its form is loading is read like one typed into the field', async () => {
  // jsdom does not implement it. Browsers report the whole text with one event.
  document.execCommand = (_command, _showsUi, data = '') =>
    fireEvent.input(document.activeElement!, { target: { value: data }, inputType: 'insertText', data })
  let load = () => {}
  function Page() {
    const [isLoaded, setLoaded] = useState(false)
    load = () => setLoaded(true)
    useTypedAhead(true)
    return isLoaded && <SectionInput format={durationSections} value="00:00" autoFocus />
  }
  render(<Page />)
  await userEvent.keyboard('1:46{Backspace}5')
  act(load)
  await act(() => new Promise((written) => setTimeout(written)))
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('01:45')
})

test('Tab after a date that is typed too early leaves the field', async () => {
  const onChange = vi.fn()
  render(
    <>
      <input />
      <DateInput onChange={onChange} />
    </>,
  )
  const [other, date] = screen.getAllByRole<HTMLInputElement>('textbox')
  keepTyped()
  await userEvent.keyboard('5.1.2027{Tab}')
  await act(async () => {
    date!.focus()
    await new Promise((written) => setTimeout(written))
  })
  expect(other!.value).toBe('')
  expect(onChange).toHaveBeenLastCalledWith({ target: { value: '05.01.2027' } })
  expect(document.activeElement).toBe(document.body)
  expect(screen.queryByRole('dialog')).toBeNull()
})
