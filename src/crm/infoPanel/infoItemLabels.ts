import { useProjectCaptions } from '../../core/projectCaptions.ts'
import type { FileDisplayItem } from '../../core/settings/catalogue.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'

const labels: Partial<Record<FileDisplayItem, readonly TextKey[]>> = {
  address: ['FILE_CONTACTS.ADDRESS'],
  number: ['INPUTS.NUMBER'],
  kind: ['COMMON.KIND'],
  projectDirectory: ['COMMON.PROJECT_DIRECTORY'],
  parentProject: ['FILE_CONTACTS.PARENT_PROJECT'],
  status: ['FILE_CONTACTS.STATUS'],
  contactOptions: ['FILE_CONTACTS.CONTACT_OWN'],
  group: ['FILE_CONTACTS.GROUP'],
  customerSupplier: ['COMMON.BUSINESS_PARTNER'],
  firstContact: ['FILE_CONTACTS.FIRSTCONTACT'],
  subscriptionContract: ['FILE_SETTINGS.SUBSCRIPTION_CONTRACT'],
  opportunities: ['FILE_SETTINGS.OPPORTUNITIES'],
  internalProjectLeaders: ['FILE_CONTACTS.INTERN_PROJECT_MANAGER'],
  customerProjectLeaders: ['FILE_CONTACTS.EXTERN_PROJECT_MANAGER'],
  payment: ['INPUTS.PAYMENT'],
  openDuePositions: ['DASHBOARD.SALES', 'FILE_CONTACTS.OPEN_POSITIONS'],
  projectPeriod: ['FILE_CONTACTS.TIME_PERIOD_PROJECT'],
  eventPeriod: ['FILE_CONTACTS.TIME_PERIOD_EVENT'],
  budget: ['COMMON.BUDGET'],
  contactList: ['FILE_CONTACTS.CONTACTS'],
  categories: ['INPUTS.CATEGORIES'],
  relations: ['MASK.RELATIONS'],
  note: ['INPUTS.NOTE'],
}

/** Returns the label of a fact. Companies can rename the people and dates of projects. */
export function useInfoItemLabel() {
  const t = useT()
  const captions = useProjectCaptions()
  const own: Partial<Record<FileDisplayItem, string>> = {
    internalProjectLeaders: captions.internalProjectManagerCaption,
    customerProjectLeaders: captions.externalProjectManagerCaption,
    projectPeriod: captions.projectStartEndDateCaption,
    eventPeriod: captions.eventStartEndDateCaption,
  }
  return (item: FileDisplayItem) => own[item] || (labels[item] ?? []).map((key) => t(key)).join(' / ')
}
