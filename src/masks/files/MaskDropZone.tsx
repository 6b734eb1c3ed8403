import { type ReactNode, use } from 'react'
import { AttachmentsContext } from '../../data/files.tsx'
import { DropZone } from '../../ui/files/DropZone.tsx'
import css from '../frame/MaskForm.module.css'
import { useMaskTabContext } from '../frame/MaskTabContext.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import type { FormTab } from '../record/form.ts'

interface Props {
  tabs: readonly FormTab[]
  maxFiles?: number
  disabled?: boolean
  children: ReactNode
}

/** Attaches files that are dropped anywhere on the mask, if the record can have files. */
export const MaskDropZone = withMaskLock(function Zone({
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
    // Shows the uploads.
    if (tabs.some(({ value }) => value === 'attachments')) openTab('attachments')
  }
  return (
    <DropZone className={css.whole} disabled={disabled || room <= 0} onFiles={attach}>
      {children}
    </DropZone>
  )
})
