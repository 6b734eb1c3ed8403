/*
 * Describes the fields of a mail as a tree: null stands for a plain value, an object for a linked
 * record, a one-element array for a list; SenderField builds its inputs from it.
 */
import { attachment } from '../../masks/files/attachments.tsx'
import { partnerWithContact, projectOnly } from '../../masks/record/linkedRecords.ts'

export const emailFields = {
  id: null,
  userId: null,
  kind: null,
  date: null,
  from: null,
  to: null,
  toMailContacts: null,
  cc: null,
  ccMailContacts: null,
  bcc: null,
  subject: null,
  priority: null,
  /** For mails in plain text. */
  body: null,
  bodyHtml: null,
  rewrittenBodyHtml: null,
  ...partnerWithContact,
  ...projectOnly,
  topicMarkList: [{ id: null, name: null }],
  saveSendMailJob: { id: null, errorMessages: null, jobState: null },
  attachmentList: [{ id: null, fileName: null, displayFilename: null, fileInfos: attachment.fileInfos }],
} as const
