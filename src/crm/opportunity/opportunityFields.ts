import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../../masks/record/linkedRecords.ts'

const { businessPartner, businessPartnerId, contact, contactId } = partnerWithContact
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
  businessPartner,
  businessPartnerId,
  contact,
  contactId,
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
