import { useCallback } from 'react'
import { type CompanyFields, useReadLegalNotice } from '../../data/legalNotice.ts'
import { useDialogs } from '../layers/dialogs.tsx'
import { lazyDialog } from '../waiting/lazy.tsx'
import type { ClipboardPermissionProps } from './ClipboardPermissionDialog.tsx'

const ClipboardPermissionDialog = lazyDialog(
  () => import('./ClipboardPermissionDialog.tsx'),
  'ClipboardPermissionDialog',
)

/** Reads a company from the text in the clipboard. Returns undefined if the user refuses or the clipboard is empty. */
export function useClipboardImport() {
  const { open, close } = useDialogs()
  const readLegalNotice = useReadLegalNotice()
  return useCallback(
    async (entity: ClipboardPermissionProps['entity']): Promise<CompanyFields | undefined> => {
      /** Resolves with true if the user agrees. */
      const show = (state: ClipboardPermissionProps['state']) =>
        new Promise<boolean>((resolve) => {
          const answer = (isGranted: boolean) => () => {
            close(id)
            resolve(isGranted)
          }
          const { id } = open(ClipboardPermissionDialog, {
            entity,
            state,
            accept: answer(true),
            cancel: answer(false),
          })
        })
      const permission = await clipboardPermission()
      if (permission === 'denied') return void show('DENIED')
      if (permission === 'prompt' && !(await show('PROMPT'))) return
      let text: string
      try {
        text = await navigator.clipboard.readText()
      } catch (error) {
        console.error('Failed to read clipboard contents: ', error)
        return
      }
      return text.trim() ? readLegalNotice(text) : void show('EMPTY')
    },
    [open, close, readLegalNotice],
  )
}

/** Browsers without this permission ask the user themselves. */
const clipboardPermission = () =>
  navigator.permissions.query({ name: 'clipboard-read' as PermissionName }).then(
    ({ state }) => state,
    () => 'granted' as const,
  )
