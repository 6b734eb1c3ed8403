import { partnerWithContact } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'

export const checkListRecord = defineRecord({
  entity: 'checkList',
  together: partnerWithContact,
  idLinks: { user: { to: 'userId', empty: 0 }, project: { to: 'projectId', empty: 0 } },
  effects: {
    // The process belongs to a project, so another project clears it.
    project: { with: { projectProcessId: null }, set: () => ({ projectProcessId: 0 }) },
  },
})
