import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Dialog } from '../../ui/layers/Dialog.tsx'
import { hasObjections } from '../../ui/stack/leaving.ts'
import { GuardedClose } from './GuardedClose.tsx'
import { useUnsavedChangesGuard } from './useUnsavedChangesGuard.tsx'

function Typed() {
  useUnsavedChangesGuard(true)
  return null
}

const Page = ({ open }: { open: boolean }) => (
  <GuardedClose onClose={() => {}}>
    {(close) => (
      <Dialog open={open} onClose={close}>
        <Typed />
      </Dialog>
    )}
  </GuardedClose>
)

test('a confirmed dialog no longer stops the user from leaving the page while it fades out', () => {
  const { rerender } = render(<Page open />)
  expect(hasObjections()).toBe(true)
  rerender(<Page open={false} />)
  expect(hasObjections()).toBe(false)
})
