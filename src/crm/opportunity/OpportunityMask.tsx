import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDefaultCurrency } from '../../data/currency.ts'
import { probabilityForStatus, statusForProbability } from '../../data/opportunityRating.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { NIL_UUID } from '../../lib/text.ts'
import { formScreen } from '../../masks/formScreen.tsx'
import { COMING, defineForm } from '../../masks/record/form.ts'
import { linkPartner } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { OpportunityTab } from './OpportunityTab.tsx'
import { opportunityFields } from './opportunityFields.ts'

/** The decision cannot be earlier than the creation of the opportunity. */
const isTooEarly = (date: string | null | undefined, { dateCreated }: FormValues) =>
  !!date && DateTime.fromISO(date).endOf('day') < (dateCreated ? DateTime.fromISO(dateCreated) : DateTime.now())

const opportunityForm = defineForm({
  entity: 'salesOpportunities',
  fields: opportunityFields,
  attachments: 'attachementList',
  read: ({ attachementList, ...opportunity }) => ({
    ...opportunity,
    attachementList: attachementList?.map((file: FormValues) => ({
      ...file,
      fileName: file.fileInfos?.fileEntityFilename ?? file.fileDisplayname,
      date: file.updateTime,
    })),
  }),
  useDefaults: ({ isEditMode }) => {
    const user = useUser()
    const { currency, pending } = useDefaultCurrency(isEditMode)
    const [inAMonth] = useState(() => writeMoment(DateTime.now().plus({ days: 30 })))
    const me = user && { id: user.benutzerCode, displayName: user.displayName }
    return {
      status: 'ACTIVE',
      probabilityPercent: 0,
      value: 0,
      expectedCosts: 0,
      orderValue: 0,
      dateNextReview: inAMonth,
      decisionDate: inAMonth,
      user: me,
      user2: me,
      creatorUserId: me?.id,
      currency: pending ? COMING : currency,
    }
  },
  // Clears suppliers that come from another record: only customers have opportunities, and one of them can have the
  // same id.
  complete: (values) =>
    values.businessPartner?.businessPartnerType === 'LIEFERANT'
      ? { ...values, businessPartner: null, contact: null }
      : values,
  idLinks: {
    currency: { to: 'currencyId', empty: 0 },
    group: { to: 'groupId', empty: 0 },
    user: { to: 'userId', empty: 0 },
    user2: { to: 'user2Id', empty: 0 },
  },
  effects: {
    // Only fills in the project's customer, never its supplier, which could have the same id as a customer.
    project: (project, _previous, { values: { businessPartner } }) =>
      businessPartner?.data ? undefined : { businessPartner: project?.customer ? linkPartner(project.customer) : null },
    probabilityPercent: (percent, _previous, { values: { status } }) => ({
      status: statusForProbability(status, percent).status,
    }),
    status: (status) => {
      const rating = probabilityForStatus(status)
      return rating && { ...rating, ratingStatus: null }
    },
    ratingStatus: (rating) => (rating ? undefined : { ratingStatusId: NIL_UUID }),
  },
  check: (values) => ({
    name: !values.name && t('ERROR.FIELD_REQUIRED'),
    decisionDate: isTooEarly(values.decisionDate, values) && t('ERROR.INVALID_VALUE'),
    dateNextReview: isTooEarly(values.dateNextReview, values) && t('ERROR.INVALID_VALUE'),
  }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: OpportunityTab }, 'attachments', 'history'],
})

export const OpportunityMask = formScreen(() => opportunityForm)
