import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDefaultCurrency } from '../../data/currency.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { maskOf } from '../../masks/maskOf.tsx'
import { COMING, defineForm } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { opportunityRecord } from '../../records/salesOpportunity.ts'
import { OpportunityTab } from './OpportunityTab.tsx'
import { opportunityFields } from './opportunityFields.ts'

const opportunityForm = defineForm({
  entity: 'salesOpportunities',
  startsIn: 'name',
  record: opportunityRecord,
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
    const { currency, pending } = useDefaultCurrency({ skip: isEditMode })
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
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: OpportunityTab }, 'attachments', 'history'],
})

export const OpportunityMask = maskOf(() => opportunityForm)
