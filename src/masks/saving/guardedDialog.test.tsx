import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { createOpenEntries, OpenEntriesContext, useOpenEntry } from '../../ui/fields/openEntry.ts'
import { Dialog } from '../../ui/layers/Dialog.tsx'
import { hasObjections } from '../../ui/stack/leaving.ts'
import { GuardedClose } from './GuardedClose.tsx'
import { useUnsavedChangesGuard } from './useUnsavedChangesGuard.tsx'

const openEntries = createOpenEntries()

function Typed() {
  useUnsavedChangesGuard(true)
  useOpenEntry({ label: 'Due' }, '31.02.')
  return null
}

const Page = ({ open }: { open: boolean }) => (
  <OpenEntriesContext value={openEntries}>
    <GuardedClose onClose={() => {}}>
      {(close) => (
        <Dialog open={open} onClose={close}>
          <Typed />
        </Dialog>
      )}
    </GuardedClose>
  </OpenEntriesContext>
)

test('a closed dialog no longer stops the page or the form below while it fades out', () => {
  const { rerender } = render(<Page open />)
  expect([hasObjections(), openEntries.stateOf()]).toEqual([true, 'open'])
  rerender(<Page open={false} />)
  expect([hasObjections(), openEntries.stateOf()]).toEqual([false, undefined])
})
