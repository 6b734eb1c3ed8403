import { partnerOfProject, partnerWithContact } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'

const common = {
  together: partnerWithContact,
  idLinks: { project: { to: 'projectId', empty: 0 }, user: { to: 'userId', empty: 0 } },
} as const

export const documentRecord = defineRecord({
  ...common,
  entity: 'document',
  effects: {
    project: {
      with: { businessPartner: partnerWithContact.businessPartner },
      // A letter or document keeps its company, even if that was the customer of the previous project.
      set: (project, _previous, change) => partnerOfProject(project, null, change),
    },
  },
})
export const letterRecord = { ...documentRecord, entity: 'letter' } as const
