import type { TextKey } from '../../i18n/texts.ts'
import { type KindDescription, type RecordKind, recordKindNames, recordKinds } from '../../model/kinds.ts'

interface NavigationTab {
  name: TextKey
  /** Only master users can open its links. Others can see them. */
  adminRightsNeeded?: boolean
  groups: NavigationGroup[]
}
interface NavigationGroup {
  name: TextKey
  subgroups: NavigationSubgroup[]
}
interface NavigationSubgroup {
  name?: TextKey
  links: NavigationLink[]
}
export type NavigationLink = { href: string } & (
  | { name: TextKey; list?: undefined }
  /** The link has the name of the list. */
  | { list: RecordKind }
)

const pages = (paths: Partial<Record<TextKey, string>>): NavigationLink[] =>
  Object.entries(paths).map(([name, href]) => ({ name: name as TextKey, href }))

const linkTo = (entity: RecordKind): NavigationLink => ({ list: entity, href: `/more/entity/${entity}` })
const listsOf = (group: KindDescription['group']) =>
  recordKindNames.filter((entity) => recordKinds[entity].group === group).map((entity) => linkTo(entity))

/** The structure of the Control Center. Links without an existing page are hidden. The order depends on the names. */
export const NAVIGATION_LINKS: NavigationTab[] = [
  {
    name: 'MORE.MODULES_AND_FUNCTIONS',
    groups: [
      {
        name: 'MORE.CRM',
        subgroups: [
          {
            links: [...listsOf('CRM'), ...pages({ 'MORE.CALENDAR': '/more/calendar' })],
          },
        ],
      },
      { name: 'MORE.CONTROLLING', subgroups: [{ links: pages({ 'MORE.VACATIONS': '/more/vacation' }) }] },
      { name: 'MORE.DMS', subgroups: [{ links: listsOf('DMS') }] },
      { name: 'MORE.ERP', subgroups: [{ links: listsOf('ERP') }] },
      {
        name: 'MORE.ACCOUNTING',
        subgroups: [{ links: [...listsOf('accounting'), linkTo('inboundInvoice')] }],
      },
      { name: 'MORE.BASEDATA', subgroups: [{ links: listsOf('base data') }] },
      {
        name: 'MORE.STATISTICS',
        subgroups: [
          {
            name: 'STATISTIC.common',
            links: pages({
              'STATISTIC.dashboard': '/more/statistic/dashboard',
              'STATISTIC.timecard': '/more/statistic/timecard',
            }),
          },
          {
            name: 'STATISTIC.erp',
            links: pages({
              'STATISTIC.companyreport': '/more/statistic/companyreport',
              'STATISTIC.salesvolumeyear': '/more/statistic/salesvolumeyear',
              'STATISTIC.salesvolumebyitem': '/more/statistic/salesvolumebyitem',
              'STATISTIC.salesvolumebycostcenter': '/more/statistic/salesvolumebycostcenter',
              'STATISTIC.salesvolumebycustomer': '/more/statistic/salesvolumebycustomer',
            }),
          },
        ],
      },
    ],
  },
  {
    name: 'MORE.ADMINISTRATION',
    adminRightsNeeded: true,
    groups: [
      { name: 'MORE.GENERAL', subgroups: [{ links: listsOf('general') }] },
      {
        name: 'SETTINGS.SETTINGS',
        subgroups: [{ links: pages({ 'MORE.CALENDAR': '/more/details/settings/calendar' }) }],
      },
      { name: 'MORE.TEMPLATES', subgroups: [{ links: listsOf('templates') }] },
    ],
  },
]
