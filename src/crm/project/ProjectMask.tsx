import { DateTime } from 'luxon'
import { useState } from 'react'
import { useAccessGroups } from '../../data/accessGroups.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { formScreen } from '../../masks/formScreen.tsx'
import { COMING, defineForm, type FormChange } from '../../masks/record/form.ts'
import { partnerRules } from '../../masks/record/linkedRecords.ts'
import { listChanges } from '../../masks/record/lists.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { categoryChanges } from '../categories.ts'
import { ProjectTab } from './ProjectTab.tsx'
import { projectFields } from './projectFields.ts'

/** Here the server counts customers as 1 and suppliers as 0. */
const addressIds = (id: string, type: string) => (partner: FormValues | null) => ({
  [id]: partner?.id ?? 0,
  [type]: partner?.businessPartnerType === 'KUNDE' ? 1 : 0,
})

/** A project under another one is seen by whoever sees that one. */
function accessChanges({ values, stored }: FormChange<'project'>) {
  if (values.parentProjectId) return undefined
  const changes = listChanges(values.projectAccessGroups, stored.projectAccessGroups)
  return changes && { add: changes.changed.map(({ id }) => id), remove: changes.removed }
}

const customer = partnerRules<'project'>({
  partner: 'customer',
  contact: 'customerContact',
  partnerId: 'customerId',
  contactId: 'customerContactId',
})
const supplier = partnerRules<'project'>({
  partner: 'supplier',
  contact: 'supplierContact',
  partnerId: 'supplierId',
  contactId: 'supplierContactId',
})

const projectForm = defineForm({
  entity: 'project',
  fields: projectFields,
  useDefaults: () => {
    const [now] = useState(() => writeMoment(DateTime.now()))
    const { groups, pending } = useAccessGroups()
    return {
      startDateOuter: now,
      // It is for everybody until somebody says otherwise.
      projectAccessGroups: pending ? COMING : groups.map(({ id, name }) => ({ id, name })),
    }
  },
  takeOver: ({ businessPartner, contact }, entity) => {
    // Another project says nothing of whom this one is for.
    if (!businessPartner || entity === 'project') return {}
    const kind = businessPartner.businessPartnerType === 'LIEFERANT' ? 'supplier' : 'customer'
    return { [kind]: businessPartner.data, [`${kind}Contact`]: contact }
  },
  idLinks: {
    projectKind: { to: 'projectKindId', empty: 0 },
    projectStatus: { to: 'projectStatusId', empty: 0 },
    parentProject: { to: 'parentProjectId', empty: 0 },
    group: { to: 'groupId', empty: 0 },
    ...customer.idLinks,
    ...supplier.idLinks,
    internalProjectManager: { to: 'internalProjectManagerId', empty: 0 },
    costCenter: { to: 'costCenterId', empty: 0 },
  },
  effects: {
    ...customer.effects,
    ...supplier.effects,
    // Also when nobody but the masters sees that one. Without it the project is seen by whoever saw it.
    parentProject: (parent, _previous, { stored }) => ({
      projectAccessGroups: parent ? (parent.projectAccessGroups ?? []) : stored.projectAccessGroups,
    }),
    'additionalAddress1.businessPartner': addressIds('additionalAddressId', 'additionalAddressType'),
    'additionalAddress2.businessPartner': addressIds('additionalAddress2Id', 'additionalAddress2Type'),
  },
  relations: (change) => ({
    projectCategories: categoryChanges(change.values.categoryAssignmentList, change.stored.categoryAssignmentList),
    projectAccessGroups: accessChanges(change),
  }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ProjectTab }],
})

/** The form of a project. */
export const ProjectMask = formScreen(() => projectForm)
