import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { projectWithStep } from '../../masks/record/linkedRecords.ts'
import { customerWithContact } from '../../records/salesOpportunity.ts'

const named = { id: null, name: null } as const
const person = { id: null, displayName: null } as const

/** The fields that the form loads. Only customers can have sales opportunities. */
export const opportunityFields = {
  id: null,
  dateCreated: null,
  name: null,
  competitors: null,
  note: null,
  dateNextReview: null,
  decisionDate: null,
  currency: named,
  currencyId: null,
  value: null,
  expectedCosts: null,
  orderValue: null,
  ...customerWithContact,
  ...projectWithStep,
  kind: null,
  group: named,
  groupId: null,
  user: person,
  userId: null,
  user2: person,
  user2Id: null,
  creator: person,
  creatorUserId: null,
  probabilityPercent: null,
  ratingStatus: { id: null, name: null, ratingValue: null },
  ratingStatusId: null,
  status: null,
  attachementList: [
    {
      id: null,
      fileDisplayname: null,
      updateTime: null,
      user: attachment.user,
      fileInfos: { fileEntityFilename: null, ...attachment.fileInfos },
    },
  ],
} as const

export const fields = fieldsOf(opportunityFields)
