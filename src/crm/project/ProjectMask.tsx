import { DateTime } from 'luxon'
import { useState } from 'react'
import { useAccessGroups } from '../../data/accessGroups.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { maskOf } from '../../masks/maskOf.tsx'
import { COMING, defineForm, type FormChange } from '../../masks/record/form.ts'
import { partnerRules } from '../../masks/record/linkedRecords.ts'
import { listChanges } from '../../masks/record/recordLists.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { categoryChanges } from '../categories.ts'
import { ProjectTab } from './ProjectTab.tsx'
import { projectFields } from './projectFields.ts'

/** In these fields the server's type is 1 for customers and 0 for suppliers. */
const addressIds = (id: string, type: string) => (partner: FormValues | null) => ({
  [id]: partner?.id ?? 0,
  [type]: partner?.businessPartnerType === 'KUNDE' ? 1 : 0,
})

/** A subproject has the access groups of its parent, so none are sent. Its own stay in the form. */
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
  startsIn: 'name',
  fields: projectFields,
  useDefaults: () => {
    const [now] = useState(() => writeMoment(DateTime.now()))
    const { groups, pending } = useAccessGroups()
    return {
      startDateOuter: now,
      // By default all groups can see the project.
      projectAccessGroups: pending ? COMING : groups.map(({ id, name }) => ({ id, name })),
    }
  },
  takeOver: ({ businessPartner, contact }, entity) => {
    // Another project does not determine the customer of this one.
    if (!businessPartner || entity === 'project') return {}
    const kind = businessPartnerEntity(businessPartner)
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
    'additionalAddress1.businessPartner': addressIds('additionalAddressId', 'additionalAddressType'),
    'additionalAddress2.businessPartner': addressIds('additionalAddress2Id', 'additionalAddress2Type'),
  },
  relations: (change) => ({
    projectCategories: categoryChanges(change.values.categoryAssignmentList, change.stored.categoryAssignmentList),
    projectAccessGroups: accessChanges(change),
  }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ProjectTab }],
})

export const ProjectMask = maskOf(() => projectForm)
