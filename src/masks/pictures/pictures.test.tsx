import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { useNotices } from '../../core/notify.ts'
import { StackProvider } from '../../ui/stack/StackProvider.tsx'
import { ImageGallery } from './ImageGallery.tsx'
import { PictureInput } from './PictureInput.tsx'

vi.mock('../../data/fileContent.ts', () => ({ useAuthenticatedObjectUrl: (url?: string) => url }))

// The test environment has no layout.
Element.prototype.scrollTo = () => {}
URL.createObjectURL = () => 'blob:chosen'
URL.revokeObjectURL = () => {}

const named = (fileName: string) => ({ id: fileName, fileName, fileSize: 1500, imgUrl: `blob:${fileName}` })

it('starts again after the last picture, and hides the arrows if only one is left', async () => {
  const show = (...names: string[]) => <ImageGallery items={names.map(named)} onImgDelete={() => {}} />
  const { rerender } = render(show('Haus', 'Hof', 'Garten'))
  const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
  screen.getByAltText('Haus')
  await press('Vorherige Datei')
  screen.getByAltText('Garten')
  await press('Nächste Datei')
  screen.getByAltText('Haus')
  screen.getByText('Haus | 1,50 KB')
  rerender(show('Haus'))
  expect(screen.queryByRole('button', { name: 'Nächste Datei' })).toBeNull()
})

it('replaces the picture with a new one, and ignores other types of files', async () => {
  const Notices = () => useNotices().map(({ key, text }) => <p key={key}>{text}</p>)
  const none: never[] = []
  render(
    <StackProvider>
      <PictureInput imgItems={none} />
      <Notices />
    </StackProvider>,
  )
  const drop = (name: string) =>
    fireEvent.drop(screen.getByText('Bild hinzufügen'), {
      dataTransfer: { types: ['Files'], files: [new File(['x'], name)] },
    })
  drop('Haus.gif')
  screen.getByText(/'.doc', '.docx', '.jpg', '.jpeg', '.png', '.pptx', '.pdf'/)
  drop('Haus.PNG')
  await screen.findByAltText('Haus.PNG')
})
