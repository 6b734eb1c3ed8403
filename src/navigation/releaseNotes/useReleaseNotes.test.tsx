import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, it, vi } from 'vitest'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { useReleaseNotesAfterUpdate } from './useReleaseNotes.ts'

vi.mock('../../core/version.ts', () => ({ APP_VERSION: '1.5.0' }))
beforeEach(() => localStorage.clear())

const Page = () => {
  useReleaseNotesAfterUpdate()
  return <p>Seite</p>
}
const open = () =>
  render(
    <DialogsProvider>
      <Page />
    </DialogsProvider>,
  )

it('shows the release notes once', async () => {
  const first = open()
  await screen.findByRole('dialog', { name: /1\.5\.0/ })
  expect(screen.getByText('Neue Funktionen')).toBeDefined()
  await userEvent.click(screen.getAllByRole('button', { name: 'Schließen' }).at(-1)!)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  first.unmount()

  open()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(screen.queryByRole('dialog')).toBeNull()
})

it('shows nothing if the page has turned them off', async () => {
  vi.stubGlobal('HIDE_RELEASE_NOTES', true)
  open()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(localStorage.getItem('displayedReleaseNotesVersion')).toBeNull()
})
