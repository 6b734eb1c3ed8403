import { fileInfos } from '../../masks/files/StoredFiles.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerWithContact, projectOnly } from '../../masks/record/linkedRecords.ts'

/** The fields that the forms of documents and letters load. */
export const letterFields = {
  id: null,
  note: null,
  date: null,
  user: { id: null, displayName: null },
  userId: null,
  topicMarkList: [{ id: null, name: null }],
  ...partnerWithContact,
  ...projectOnly,
  filePath: null,
  fileInfos,
} as const

const thumbnail = { id: null, filename: null, fileInfos } as const

export const documentFields = {
  ...letterFields,
  infoWindowName: null,
  noteHtml: null,
  thumbnail,
  childDocuments: [{ id: null, noteHtml: null, fileInfos, thumbnail }],
} as const

export const fields = fieldsOf(letterFields)
