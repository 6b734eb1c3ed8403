import type { ReactNode } from 'react'
import { AttachmentsContext, type AttachmentsState, useAttachments } from '../data/files.tsx'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import type { FormDefinition } from './form.ts'
import type { FormValues } from './values.ts'

/** Which of a record's fields holds its files, and what a file is to the server. */
export interface FormAttachments {
  field: string
  entity: EntityType
  /** The field that names a file; each kind has its own. */
  key: string
}

const none: never[] = []

/** Keeps what is done with the files of a record until the form is saved. */
export function AttachmentsProvider({
  form,
  data,
  children,
}: {
  form: FormDefinition
  data?: FormValues
  children: ReactNode
}) {
  const { attachments } = form
  const state = useAttachments((attachments && data?.[attachments.field]) || none)
  return <AttachmentsContext value={attachments ? state : null}>{children}</AttachmentsContext>
}

/** The changed files as they travel with a save; undefined when nothing has changed. */
export function attachmentsRelation(
  { filesToUpdate, temporaryFileUploads, fileIdsToDelete }: AttachmentsState,
  { entity, key }: FormAttachments,
) {
  if (!filesToUpdate.length && !temporaryFileUploads.length && !fileIdsToDelete.length) return undefined
  const keyOnServer = entityDefinitions[entity].fieldDefinitions[key]!.alias
  return {
    ...(filesToUpdate.length && {
      modify: filesToUpdate.map(({ id, fileName }) => ({ [keyOnServer]: id, name: fileName })),
    }),
    ...(temporaryFileUploads.length && {
      add: temporaryFileUploads.map(({ id, fileName }) => ({ tempFileId: id, name: fileName })),
    }),
    ...(fileIdsToDelete.length && { remove: fileIdsToDelete }),
  }
}
