import { render, screen, waitFor } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import button from '../buttons/button.module.css'
import { DeleteIcon } from '../look/icons.tsx'
import { ToolbarMenu } from './ToolbarMenu.tsx'

test('a disabled entry shows the reason', async () => {
  const reason = 'Erst den Kunden speichern'
  render(
    <ToolbarMenu
      sections={[[{ title: 'Löschen', IconComponent: DeleteIcon, disabled: true, disableReason: reason }]]}
    />,
  )
  await userEvent.click(screen.getByRole('button'))
  await userEvent.hover(screen.getByRole('menuitem', { name: 'Löschen' }).parentElement!)
  expect(await screen.findByRole('tooltip')).toHaveProperty('textContent', reason)
})

test('what an entry opens has the focus', async () => {
  function Page() {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <ToolbarMenu sections={[[{ title: 'Notiz', IconComponent: DeleteIcon, onClick: () => setOpen(true) }]]} />
        {/* biome-ignore lint/a11y/noAutofocus: as in the notes of the program */}
        {isOpen && <textarea autoFocus />}
      </>
    )
  }
  render(<Page />)
  await userEvent.click(screen.getByRole('button'))
  await userEvent.click(screen.getByRole('menuitem', { name: 'Notiz' }))
  await userEvent.keyboard('Hund im Hof')
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Hund im Hof')
})

test.each([
  ['mouse', 'button', 1],
  ['finger', 'button', 0],
  ['finger', 'submit', 1],
] as const)('a click beside an open menu with a %s reaches a %s beneath it %i times', async (pointer, type, times) => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: pointer === 'finger' }))
  const onClick = vi.fn()
  render(
    <form onSubmit={(event) => event.preventDefault()}>
      <button type={type} className={button.primary} onClick={onClick}>
        Status
      </button>
      <ToolbarMenu sections={[[{ title: 'Löschen', IconComponent: DeleteIcon }]]} />
    </form>,
  )
  document.elementsFromPoint = () => [screen.getByText('Status')]
  await userEvent.click(screen.getByRole('button', { name: 'Optionen' }))
  await userEvent.click(document.querySelector('.MuiBackdrop-root')!)
  await waitFor(() => expect(screen.queryByRole('menu')).toBeNull())
  expect(onClick).toHaveBeenCalledTimes(times)
  vi.unstubAllGlobals()
})
