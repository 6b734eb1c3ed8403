import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { categoryFields } from '../categories.ts'

const named = { id: null, name: null } as const
const partner = { id: null, name: null, number: null, website: null, mainContactId: null } as const
const contact = { id: null, name: null, displayName: null, eMail: null } as const
const address = {
  businessPartner: { id: null, businessPartnerType: null, data: { customer: partner, supplier: partner } },
} as const

export const projectFields = {
  id: null,
  name: null,
  number: null,
  note: null,
  projectKind: named,
  projectKindId: null,
  projectStatus: named,
  projectStatusId: null,
  parentProject: { ...named, number: null, customer: named },
  parentProjectId: null,
  group: named,
  groupId: null,
  ...categoryFields,
  customer: partner,
  customerId: null,
  customerContact: contact,
  customerContactId: null,
  supplier: partner,
  supplierId: null,
  supplierContact: contact,
  supplierContactId: null,
  additionalAddress1: address,
  additionalAddressId: null,
  additionalAddressType: null,
  additionalAddress2: address,
  additionalAddress2Id: null,
  additionalAddress2Type: null,
  internalProjectManager: { id: null, displayName: null },
  internalProjectManagerId: null,
  externalProjectManager: null,
  costCenter: named,
  costCenterId: null,
  budget: null,
  startDateOuter: null,
  endDateOuter: null,
  startDateInner: null,
  endDateInner: null,
  lockInhouseServices: null,
  lockExternalServices: null,
  projectAccessGroups: [named],
  childProjects: [{ id: null }],
} as const

export const fields = fieldsOf(projectFields)
