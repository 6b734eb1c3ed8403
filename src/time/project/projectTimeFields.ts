import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

export interface Person {
  id: number
  displayName: string
}

/** `users` are the people that a new entry is booked for, one entry each. The server has no such field. */
export type ProjectTimeValues = ValuesOf<'timeTracking'> & { users?: Person[] }

/** The fields that are loaded of companies and projects. */
export const bookedPartnerFields = { id: null, name: null, number: null, website: null } as const
export const bookedProjectFields = { id: null, name: null, number: null } as const

/** The fields that decide whether hours can still be booked on a process. */
const process = {
  id: null,
  process: null,
  overBookingPossible: null,
  planningAmount: null,
  timeTrackings: [{ id: null, amount: null }],
} as const
const position = {
  id: null,
  index: null,
  number: null,
  shortText: null,
  longtext: null,
  positionKind: null,
  amount: null,
  unit: null,
  article: { id: null, name: null, notdeductable: null, isActivity: null },
} as const
const anyPartner = { id: null, businessPartnerType: null, data: { customer: bookedPartnerFields } } as const
/** Tells which records have come with an order or ticket. */
const linked = { id: null } as const
const contract = {
  id: null,
  number: null,
  contractNumber: null,
  note: null,
  positionList: [position],
  businessPartnerContactCombined: { businessPartner: anyPartner },
  project: linked,
} as const

export const projectTimeFields = {
  id: null,
  timeTrackingKind: null,
  date: null,
  startDateTime: null,
  endDateTime: null,
  pause: null,
  amount: null,
  comment: null,
  user: { id: null, displayName: null },
  userId: null,
  creator: { id: null },
  customer: bookedPartnerFields,
  businessPartnerId: null,
  project: {
    ...bookedProjectFields,
    customer: bookedPartnerFields,
    lockInhouseServices: null,
    projectStatus: { id: null, closedStatus: null },
  },
  projectId: null,
  projectProcess: process,
  projectProcessId: null,
  contract,
  bZObjMemberId: null,
  position,
  positionId: null,
  activityArticle: { id: null, name: null, number: null, notdeductable: null },
  activityArticleId: null,
  ticket: { id: null, title: null, number: null, businessPartner: anyPartner, project: linked, contract: linked },
  ticketNumber: null,
} as const

/** Further fields to load of chosen records, because other fields are filled from them. */
export const picked = {
  project: { customer: bookedPartnerFields },
  process,
  contract: {
    positionList: [position],
    businessPartnerContactCombined: { businessPartner: anyPartner },
    project: { ...bookedProjectFields, customer: bookedPartnerFields },
    projectProcess: process,
  },
  activity: { notdeductable: null },
  ticket: {
    businessPartner: anyPartner,
    project: { ...bookedProjectFields, customer: bookedPartnerFields },
    projectProcess: process,
    contract,
    position,
  },
} as const

export const fields = fieldsOf(projectTimeFields)
