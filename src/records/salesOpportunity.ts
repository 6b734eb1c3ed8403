import { DateTime } from 'luxon'
import { matchRatingStatus, probabilityForStatus, statusForProbability } from '../data/opportunityRating.ts'
import { dayOf } from '../i18n/dates.ts'
import { NIL_UUID } from '../lib/text.ts'
import { partnerOfProject, partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'

const { businessPartner, businessPartnerId, contact, contactId } = partnerWithContact
/** Opportunities have no field for the type of the company, because it is always a customer. */
export const customerWithContact = { businessPartner, businessPartnerId, contact, contactId } as const

const isTooEarly = (date: string | null | undefined, dateCreated?: string | null) => {
  const day = dayOf(date)
  return !!day && day < (dayOf(dateCreated) ?? DateTime.now().toISODate())
}

export const opportunityRecord = defineRecord({
  entity: 'salesOpportunities',
  together: { ...customerWithContact, ...projectWithStep },
  idLinks: {
    currency: { to: 'currencyId', empty: 0 },
    group: { to: 'groupId', empty: 0 },
    ratingStatus: { to: 'ratingStatusId', empty: NIL_UUID },
    user: { to: 'userId', empty: 0 },
    user2: { to: 'user2Id', empty: 0 },
  },
  effects: {
    // Only fills in the project's customer, never its supplier, which could have the same id as a customer.
    project: {
      with: { businessPartner },
      set: (project, previous, change) => ({
        businessPartner: change.values.businessPartner,
        ...partnerOfProject(project && { ...project, supplier: null }, previous, change),
      }),
    },
    probabilityPercent: {
      with: { status: null, ratingStatusId: null, ratingStatus: { id: null, ratingValue: null } },
      set: (percent, _previous, { values: { status, ratingStatus } }) => ({
        status: statusForProbability(status, percent).status,
        ratingStatus: matchRatingStatus({ value: percent }, { value: ratingStatus }),
      }),
    },
    status: {
      with: { probabilityPercent: null, ratingStatusId: null, ratingStatus: { id: null } },
      set: (status) => {
        const rating = probabilityForStatus(status)
        return rating && { ...rating, ratingStatus: null }
      },
    },
  },
  checks: {
    // The decision cannot be earlier than the creation of the opportunity.
    decisionDate: {
      of: { decisionDate: null, dateCreated: null },
      isWrong: ({ decisionDate, dateCreated }) => isTooEarly(decisionDate, dateCreated),
      message: 'ERROR.INVALID_VALUE',
    },
    dateNextReview: {
      of: { dateNextReview: null, dateCreated: null },
      isWrong: ({ dateNextReview, dateCreated }) => isTooEarly(dateNextReview, dateCreated),
      message: 'ERROR.INVALID_VALUE',
    },
  },
})
