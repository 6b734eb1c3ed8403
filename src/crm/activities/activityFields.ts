import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../../masks/record/linkedRecords.ts'

/** The fields that tasks, notes and call memos share. */
export const activityFields = {
  id: null,
  title: null,
  note: null,
  date: null,
  user: { id: null, displayName: null },
  userId: null,
  ...partnerWithContact,
  ...projectWithStep,
  topicMarkList: [{ id: null, name: null }],
  attachmentList: [attachment],
} as const

export const taskFields = {
  ...activityFields,
  endDate: null,
  reminderDate: null,
  status: null,
  priority: null,
  timeRequired: null,
} as const

export const fields = fieldsOf(taskFields)
