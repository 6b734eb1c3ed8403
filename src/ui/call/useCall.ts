import { useCallback } from 'react'
import { useDialogs } from '../layers/dialogs.tsx'
import { Loadable, lazyImport } from '../waiting/lazy.tsx'
import type { Callee } from './useTelephoneNumbers.ts'

const CallDialog = Loadable(lazyImport(() => import('./CallDialog.tsx'), 'CallDialog'))

/** Returns a function that shows the numbers of a company, contact or colleague: `call({ partner, contact })`. */
export function useCall() {
  const { open, close } = useDialogs()
  return useCallback(
    (callee: Callee) => {
      const { id } = open(CallDialog, { ...callee, onClose: () => close(id) })
    },
    [open, close],
  )
}
