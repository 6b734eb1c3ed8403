import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Mail, Phone } from 'lucide-react'
import { Profiler, type ReactNode, useState } from 'react'
import { useForm } from 'react-hook-form'
import { describe, expect, it, vi } from 'vitest'
import { Chip } from '../look/Chip.tsx'
import { AmountInput } from './AmountInput.tsx'
import { LabeledInput } from './LabeledInput.tsx'
import { PickerTargetButton } from './PickerTargetButton.tsx'
import { TimeInput } from './TimeInput.tsx'

const field = (name?: string) => screen.getByRole<HTMLInputElement>('textbox', { name })

describe('LabeledInput', () => {
  it('works as a native input in a form: typing does not render it again, and errors are announced', async () => {
    const onRender = vi.fn()
    const onSubmit = vi.fn()
    const Form = () => {
      const { register, handleSubmit, formState } = useForm<{ name: string }>()
      return (
        <form onSubmit={handleSubmit((values) => onSubmit(values))}>
          <Profiler id="field" onRender={onRender}>
            <LabeledInput
              label="Name"
              required
              {...register('name', { required: 'Pflichtfeld.' })}
              error={formState.errors.name?.message}
            />
          </Profiler>
          <button type="submit">save</button>
        </form>
      )
    }
    render(<Form />)
    await userEvent.click(screen.getByText('save'))
    const input = field('Name')
    expect(document.activeElement).toBe(input)
    expect(input.getAttribute('aria-invalid')).toBe('true')
    expect(document.getElementById(input.getAttribute('aria-describedby')!)?.textContent).toBe('Pflichtfeld.')

    await userEvent.type(input, 'M')
    onRender.mockClear()
    await userEvent.type(input, 'üller')
    expect(onRender).not.toHaveBeenCalled()
    await userEvent.click(screen.getByText('save'))
    expect(onSubmit).toHaveBeenCalledWith({ name: 'Müller' })
  })

  it('opens its picker with the keyboard, unless it is disabled', async () => {
    const onClick = vi.fn()
    const { rerender } = render(<LabeledInput label="Datum" onClick={onClick} />)
    await userEvent.tab()
    await userEvent.keyboard('{Enter}')
    expect(onClick).toHaveBeenCalledOnce()
    rerender(<LabeledInput label="Datum" onClick={onClick} disabled />)
    await userEvent.click(field())
    expect(onClick).toHaveBeenCalledOnce()
  })

  it('keeps the focus after it is cleared', async () => {
    const Field = () => {
      const [value, setValue] = useState('Schwabach')
      return (
        <LabeledInput
          label="Ort"
          value={value}
          onChange={(event) => setValue(event.target.value)}
          onClear={() => setValue('')}
          iconRight="i"
        />
      )
    }
    render(<Field />)
    await userEvent.click(screen.getByRole('button', { name: 'Leeren' }))
    expect(field().value).toBe('')
    expect(document.activeElement).toBe(field())
    expect(screen.queryByRole('button')).toBeNull()
    expect(screen.getByText('i')).toBeTruthy()
  })

  it.each(['€', 'i'])('receives what is typed after a click on its "%s"', async (place) => {
    render(<LabeledInput label="Betrag" endAdornment="€" iconRight="i" />)
    for (const text of ['12', ',5']) {
      await userEvent.click(screen.getByText(place))
      await userEvent.keyboard(text)
    }
    expect(field().value).toBe('12,5')
  })

  it('keeps its links where it can only be read', async () => {
    const actions = [{ href: 'tel:110', IconComponent: Phone, title: 'Anrufen' }]
    const { rerender } = render(<LabeledInput label="Telefon" actions={actions} />)
    expect(screen.getByRole('link', { name: 'Anrufen' }).getAttribute('href')).toBe('tel:110')
    rerender(<LabeledInput label="Telefon" actions={actions} disabled />)
    await userEvent.tab()
    expect(document.activeElement).toBe(screen.getByRole('link', { name: 'Anrufen' }))
  })
})

describe('Tab goes from field to field, and the arrow keys reach what else is in a field:', () => {
  const focused = () => document.activeElement?.ariaLabel ?? document.activeElement?.id
  const press = async (keys: string) => {
    await userEvent.keyboard(keys)
    return focused()
  }
  const actions = [
    { href: 'mailto:a@b.example', IconComponent: Mail, title: 'E-Mail' },
    { onClick: () => {}, IconComponent: Phone, title: 'Anrufen' },
  ]

  it('the icons of a text, from its end', async () => {
    render(
      <>
        <LabeledInput id="number" label="Telefon" defaultValue="0912" actions={actions} onClear={() => {}} />
        <input id="next" />
      </>,
    )
    await userEvent.tab()
    expect(await press('{Tab}')).toBe('next')
    await userEvent.tab({ shift: true })
    expect(await press('{ArrowRight}'), 'the text was selected').toBe('number')
    expect(await press('{ArrowRight}')).toBe('E-Mail')
    expect(await press('{ArrowRight}{ArrowRight}')).toBe('Anrufen')
    expect(await press('2')).toBe('number')
    expect(field('Telefon').value).toBe('09122')
    expect(await press('{ArrowLeft}{ArrowRight}{ArrowRight}')).toBe('E-Mail')
    expect(await press('{Tab}')).toBe('next')
  })

  it('the chips and icons of a choice', async () => {
    const onClick = vi.fn()
    const chips = <Chip label="Berg" handleDelete={() => {}} />
    render(
      <>
        <PickerTargetButton label="Teilnehmer" value={chips} actions={actions} onClick={onClick} />
        <input id="next" />
      </>,
    )
    await userEvent.tab()
    expect(await press('{ArrowRight}')).toBe('Entfernen: Berg')
    expect(await press('{ArrowRight}')).toBe('E-Mail')
    expect(onClick).not.toHaveBeenCalled()
    await press('K')
    expect(onClick).toHaveBeenCalledOnce()
    expect(await press('{Tab}')).toBe('next')
  })
})

it.each([
  [1234.56, '1.234,-', '1234,56'],
  ['-1234.5', '-1.234,-', '-1234,5'],
  [999.999, '1.000,-', '999,999'],
  [0, '0,-', '0'],
  [undefined, '', ''],
  ['', '', ''],
])('the amount %j is shown as %j until the user edits it', async (value, resting, edited) => {
  const onChange = vi.fn()
  render(<AmountInput label="Summe" value={value} onChange={onChange} />)
  expect(field().value).toBe(resting)
  await userEvent.click(field())
  expect(field().value).toBe(edited)
  await userEvent.tab()
  expect(field().value).toBe(resting)
  expect(onChange).not.toHaveBeenCalled()
})

it('keeps a half-typed time while the user looks into another window', async () => {
  const onChange = vi.fn()
  render(<TimeInput label="Beginn" onChange={({ target }) => onChange(target.value)} />)
  await userEvent.click(field('Beginn'))
  await userEvent.keyboard('1')
  vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
  fireEvent.focusOut(field('Beginn'))
  fireEvent.focusIn(field('Beginn'))
  await userEvent.keyboard('430')
  expect(onChange).toHaveBeenLastCalledWith('14:30')
})

it('stores a half-typed time if a click elsewhere leads back, although Firefox reports it before the focus', async () => {
  const onChange = vi.fn()
  render(<TimeInput label="Beginn" onChange={({ target }) => onChange(target.value)} />)
  await userEvent.click(field('Beginn'))
  await userEvent.keyboard('9')
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  fireEvent.focusOut(field('Beginn'))
  expect(onChange).not.toHaveBeenCalled()
  fireEvent.mouseDown(document.body)
  expect(onChange).toHaveBeenLastCalledWith('09:00')
})

describe('PickerTargetButton', () => {
  it('opens with Enter, includes its value in its name, and clears with Delete', async () => {
    const [onClick, onClear] = [vi.fn(), vi.fn()]
    render(<PickerTargetButton label="Gruppe" value="Handel" onClick={onClick} onClear={onClear} />)
    await userEvent.tab()
    expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Gruppe Handel' }))
    await userEvent.keyboard('{Enter}')
    expect(onClick).toHaveBeenCalledOnce()
    await userEvent.keyboard('{Delete}')
    expect(onClear).toHaveBeenCalledOnce()
    expect(onClick).toHaveBeenCalledOnce()
  })

  it('opens on typing, and loses no letter', async () => {
    const onKeyDown = vi.fn()
    const Opening = ({ picker }: { picker: ReactNode }) => {
      const [isOpen, setOpen] = useState(false)
      return isOpen ? picker : <PickerTargetButton label="Ort" onClick={() => setOpen(true)} />
    }
    const { unmount } = render(<Opening picker={<input autoFocus />} />)
    await userEvent.tab()
    await userEvent.keyboard('Bad Homburg')
    expect(field().value).toBe('Bad Homburg')
    unmount()

    // A list has no search field, so it receives the key.
    render(<Opening picker={<div tabIndex={-1} ref={(list) => list?.focus()} onKeyDown={onKeyDown} />} />)
    await userEvent.tab()
    await userEvent.keyboard('B')
    expect(onKeyDown).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key: 'B' }))
  })

  it('shows a placeholder if there is no value', () => {
    render(<PickerTargetButton placeholder="Kunde wählen" />)
    screen.getByRole('button', { name: 'Kunde wählen' })
  })
})
