import type { ReactNode } from 'react'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { StackProvider, useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useIsDirty } from './useIsDirty.ts'
import { useUnsavedChangesGuard } from './useUnsavedChangesGuard.tsx'

interface Props {
  /** A `MaskForm` in the dialog can contain `GuardedForm` instead. */
  isDirty?: boolean
  /** Closes without asking. */
  onClose: () => void
  /** Receives the function with which the user closes the dialog. */
  children: (close: () => void) => ReactNode
}

/** For dialogs with a small form: asks the user before a click beside it, Escape or Back loses unsaved input. */
export const GuardedClose = ({ onClose, ...guarded }: Props) => (
  <StackProvider onClose={onClose}>
    <Guarded {...guarded} />
  </StackProvider>
)

/** A separate component, so that a change does not redraw the form. */
export function GuardedForm() {
  const hasOpenEntry = !!useOpenEntryState()
  useUnsavedChangesGuard(useIsDirty() || hasOpenEntry)
  return null
}

function Guarded({ isDirty = false, children }: Omit<Props, 'onClose'>) {
  const { close } = useStackPlace()
  useUnsavedChangesGuard(isDirty)
  return children(() => void close())
}
