/*
 * Declares which data a ticket consists of, as a tree in which an object stands for a linked
 * record and an array with one element for a list. `fieldsOf` turns the tree into the ticket's
 * `fields`.
 */
import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../../masks/record/linkedRecords.ts'

/**
 * Shared by `editor1` and `editor2`, so a key added here appears in both.
 */
const editor = { id: null, displayName: null, firstName: null, lastName: null, shortName: null } as const
const position = {
  id: null,
  index: null,
  positionKind: null,
  number: null,
  longtext: null,
  amount: null,
  unit: null,
} as const

/**
 * Linked records mostly come as a pair, such as `contract`-like objects for display and a plain id
 * field like `editor1Id` beside them. Keys written after the two spreads replace spread keys of
 * the same name.
 */
export const ticketFields = {
  id: null,
  title: null,
  number: null,
  followUpDate: null,
  priority: null,
  problemDescription: null,
  solutionText: null,
  ...partnerWithContact,
  ...projectWithStep,
  ticketKind: { id: null, name: null },
  ticketKindId: null,
  ticketCategory1: { id: null, name: null },
  category1Id: null,
  ticketCategory2: { id: null, name: null },
  category2Id: null,
  contract: { id: null, note: null, number: null, contractNumber: null, positionList: [position] },
  serviceContract: { id: null, note: null, number: null, serviceContractNumber: null },
  position,
  status1: null,
  editor1: editor,
  editor1Id: null,
  status2: null,
  editor2: editor,
  editor2Id: null,
  timeRequired: null,
  profit: null,
  checklist: [{ id: null, lookupId: null }],
  creator: { id: null, displayName: null },
  attachmentList: [
    {
      id: null,
      fileName: null,
      displayName: null,
      lastModificationDate: null,
      user: attachment.user,
      fileInfos: attachment.fileInfos,
    },
  ],
} as const

export const fields = fieldsOf(ticketFields)
