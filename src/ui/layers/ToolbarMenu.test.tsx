import { render, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { expect, test } from 'vitest'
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
