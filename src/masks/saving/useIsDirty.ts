import { createContext, use, useEffect, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { AttachmentsContext } from '../../data/files.tsx'
import { isChanged } from '../record/values.ts'

/**
 * Whether the draft of the record has unsaved changes. Undefined without a draft. The form has none itself, because it
 * sends every change to the draft.
 */
export const DraftDirtyContext = createContext<boolean | undefined>(undefined)

/** Whether the form has unsaved values. The library's own flag only changes after the validation of each keystroke. */
export function useIsDirty() {
  const { subscribe } = useFormContext()
  const [isDirty, setDirty] = useState(false)
  useEffect(
    () =>
      subscribe({
        formState: { values: true, isDirty: true },
        callback: ({ values, defaultValues = {} }) => setDirty(isChanged(values, defaultValues)),
      }),
    [subscribe],
  )
  return use(DraftDirtyContext) ?? isDirty
}

/** Whether there is anything to save: fields or files. */
export function useIsChanged() {
  const hasNewFiles = !!use(AttachmentsContext)?.fileListDirty
  return useIsDirty() || hasNewFiles
}
