import { SettingsCatalogue as Catalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import type { TextKey } from '../../../i18n/texts.ts'
import { useStable } from '../../../lib/equal.ts'

/** The records that hours can be booked on. The company decides which are shown and which are mandatory. */
export const assignments = {
  customer: { label: 'COMMON.CUSTOMER', missing: 'VALIDATION.CUSTOMER_MISSING' },
  project: { label: 'COMMON.PROJECT', missing: 'VALIDATION.PROJECT_MISSING' },
  projectProcess: { label: 'COMMON.PROJECT_PROCESS', missing: 'VALIDATION.PROJECTPROCESS_MISSING' },
  contract: { label: 'COMMON.CONTRACT', missing: 'VALIDATION.CONTRACT_MISSING' },
  position: { label: 'COMMON.POSITION', missing: 'VALIDATION.POSITION_MISSING' },
  activityArticle: { label: 'COMMON.ACTIVITY', missing: 'VALIDATION.ACTIVITY_MISSING' },
  ticket: { label: 'COMMON.TICKET', missing: 'VALIDATION.TICKET_MISSING' },
} satisfies Record<string, { label: TextKey; missing: TextKey }>
export type Assignment = keyof typeof assignments
export const assignmentNames = Object.keys(assignments) as Assignment[]

type Flags = Record<Assignment, boolean>

/** The stored settings of each field. */
export function useFieldSettings() {
  return {
    shown: {
      customer: useSetting(Catalogue.projectTimeTrackingShowCustomer()),
      project: useSetting(Catalogue.projectTimeTrackingShowProject()),
      projectProcess: useSetting(Catalogue.projectTimeTrackingShowProjectProcess()),
      contract: useSetting(Catalogue.projectTimeTrackingShowContract()),
      position: useSetting(Catalogue.projectTimeTrackingShowPosition()),
      activityArticle: useSetting(Catalogue.projectTimeTrackingShowActivity()),
      ticket: useSetting(Catalogue.projectTimeTrackingShowTicket()),
    },
    mandatory: {
      customer: useSetting(Catalogue.projectTimeTrackingCustomerMandatory()),
      project: useSetting(Catalogue.projectTimeTrackingProjectMandatory()),
      projectProcess: useSetting(Catalogue.projectTimeTrackingProjectProcessMandatory()),
      contract: useSetting(Catalogue.projectTimeTrackingContractMandatory()),
      position: useSetting(Catalogue.projectTimeTrackingPositionMandatory()),
      activityArticle: useSetting(Catalogue.projectTimeTrackingActivityMandatory()),
      ticket: useSetting(Catalogue.projectTimeTrackingTicketMandatory()),
    },
  }
}

/** The fields that the form shows, and which of them are mandatory. */
export function useProjectTimeFields() {
  const { shown, mandatory } = useFieldSettings()
  const valuesOf = (settings: Record<Assignment, { value: boolean | null }>) =>
    Object.fromEntries(assignmentNames.map((name) => [name, !!settings[name].value])) as Flags
  return useStable(fieldsOfForm(valuesOf(shown), valuesOf(mandatory)))
}

/**
 * Shows hidden fields that are mandatory, and the parents of mandatory fields. Older programs can store such settings,
 * with which users could not save. Child fields are only shown with their parent.
 */
export function fieldsOfForm(shown: Flags, asked: Flags) {
  const mandatory = {
    ...asked,
    project: asked.project || asked.projectProcess,
    contract: asked.contract || asked.position,
  }
  const isNeeded = (name: Assignment) => shown[name] || mandatory[name]
  const [project, contract] = [isNeeded('project'), isNeeded('contract')]
  const fields: Flags = {
    customer: isNeeded('customer'),
    project,
    projectProcess: project && isNeeded('projectProcess'),
    contract,
    position: contract && isNeeded('position'),
    activityArticle: isNeeded('activityArticle'),
    ticket: isNeeded('ticket'),
  }
  return { shown: fields, mandatory }
}
