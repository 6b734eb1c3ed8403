import type { ReactNode } from 'react'
import { useUser } from '../../core/user.tsx'
import { type Attachment, AttachmentsContext, type AttachmentsState, useAttachments } from '../../data/files.tsx'
import { tabAddress } from '../../data/tabAddress.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { useMask } from '../mask.tsx'
import type { FormDefinition } from '../record/form.ts'
import type { FormValues } from '../record/values.ts'

/** The fields that a form loads of each file. The form's `attachments` names the list. */
export const attachment = {
  id: null,
  fileName: null,
  date: null,
  user: { id: null, displayName: null },
  fileInfos: {
    fileSize: null,
    downloadUrl: null,
    previewUrl: null,
    previewMimeType: null,
    fileServiceProviderInfos: { id: null, fspUrl: null, mimeType: null },
  },
} as const

/** A file of a record for `FileFrame`. */
export function useShownAttachment(file: Attachment | undefined) {
  const { baseUrl = '' } = useUser() ?? {}
  if (!file) return undefined
  const { previewUrl, previewMimeType, downloadUrl, fileServiceProviderInfos: service } = file.fileInfos ?? {}
  return {
    name: file.fileName,
    url: previewUrl as string,
    mimeType: previewMimeType as string,
    downloadUrl,
    externalUrl: service ? tabAddress(service, baseUrl) : undefined,
  }
}

const none: never[] = []

/** Stores the changes to the files of a record until the form is saved. */
export function AttachmentsProvider({
  form: { attachments, uploads, maxAttachmentTotalSize, keepsFileNames },
  data,
  children,
}: {
  form: FormDefinition
  data?: FormValues
  children: ReactNode
}) {
  const { isCreateMode } = useMask()
  const state = useAttachments((attachments && data?.[attachments]) || none, { maxAttachmentTotalSize, keepsFileNames })
  return (
    <AttachmentsContext value={attachments || (uploads && isCreateMode) ? state : null}>{children}</AttachmentsContext>
  )
}

/** The changed files for a save; undefined if there are none. */
export function attachmentsRelation(
  { filesToUpdate, temporaryFileUploads, fileIdsToDelete }: AttachmentsState,
  { entity, attachments }: FormDefinition,
) {
  if (!attachments || !(filesToUpdate.length || temporaryFileUploads.length || fileIdsToDelete.length)) return undefined
  const kind = entityDefinitions[entity].fieldDefinitions[attachments]!.entity as EntityType
  const idOnServer = entityDefinitions[kind].fieldDefinitions.id!.alias
  return {
    ...(filesToUpdate.length && {
      modify: filesToUpdate.map(({ id, fileName }) => ({ [idOnServer]: id, name: fileName })),
    }),
    ...(temporaryFileUploads.length && {
      add: temporaryFileUploads.map(({ id, fileName }) => ({ tempFileId: id, name: fileName })),
    }),
    ...(fileIdsToDelete.length && { remove: fileIdsToDelete }),
  }
}

/** Whether the stored files contain all changes of the form. If so, the server has stored the save whose answer was lost. */
export function containsFileChanges(
  { filesToUpdate, temporaryFileUploads, fileIdsToDelete }: AttachmentsState,
  stored: readonly Attachment[] = none,
  before: readonly Attachment[] = none,
) {
  const added = stored.filter(({ id }) => !before.some((file) => file.id === id))
  return (
    temporaryFileUploads.every(({ fileName }) => added.some((file) => file.fileName === fileName)) &&
    filesToUpdate.every(({ id, fileName }) => stored.some((file) => file.id === id && file.fileName === fileName)) &&
    !stored.some(({ id }) => fileIdsToDelete.includes(id))
  )
}
