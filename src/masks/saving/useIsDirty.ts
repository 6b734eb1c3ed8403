import { createContext, use, useEffect, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { AttachmentsContext } from '../../data/files.tsx'
import { changedFields, isSelected } from '../record/values.ts'

/** Said by a working copy, which knows it better than the form. */
export const CopyDirtyContext = createContext<boolean | undefined>(undefined)

/** Whether the form holds anything that is not stored. The library's own flag waits for the validation of each keystroke. */
export function useIsDirty() {
  const { subscribe } = useFormContext()
  const [isDirty, setDirty] = useState(false)
  useEffect(
    () =>
      subscribe({
        formState: { values: true, isDirty: true },
        callback: ({ values, defaultValues = {} }) => setDirty(isSelected(changedFields(values, defaultValues))),
      }),
    [subscribe],
  )
  return use(CopyDirtyContext) ?? isDirty
}

/** Whether a save would change anything: fields, or files that wait for it. */
export function useIsChanged() {
  const hasNewFiles = !!use(AttachmentsContext)?.fileListDirty
  return useIsDirty() || hasNewFiles
}
