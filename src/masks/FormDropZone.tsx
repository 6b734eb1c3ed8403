import { type ReactNode, use } from 'react'
import { AttachmentsContext } from '../data/files.tsx'
import { DropZone } from '../ui/files/DropZone.tsx'
import type { FormTab } from './form.ts'
import css from './MaskForm.module.css'
import { useMaskTabContext } from './MaskTabContext.tsx'
import { withMaskLock } from './withMaskLock.tsx'

interface Props {
  tabs: readonly FormTab[]
  maxFiles?: number
  disabled?: boolean
  children: ReactNode
}

/** Files that are dropped anywhere on the form of a record that can have some are attached to it. */
export const FormDropZone = withMaskLock(function Zone({
  tabs,
  maxFiles = Number.POSITIVE_INFINITY,
  disabled,
  children,
}: Props) {
  const attachments = use(AttachmentsContext)
  const { onChange: openTab } = useMaskTabContext()
  if (!attachments) return children
  const room = maxFiles - attachments.fileList.length - attachments.currentUploadingFiles
  const attach = (files: File[]) => {
    void attachments.uploadFiles(files.slice(0, room))
    // There one sees them arrive.
    if (tabs.some(({ value }) => value === 'attachments')) openTab('attachments')
  }
  return (
    <DropZone className={css.whole} disabled={disabled || room <= 0} onFiles={attach}>
      {children}
    </DropZone>
  )
})
