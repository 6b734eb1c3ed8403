import type { ReactElement } from 'react'
import { matchPath } from 'react-router'
import { CalendarWidget } from '../calendar/page/CalendarWidget.tsx'
import { TENANT_PARAM, TenantNavigate } from '../core/tenant.tsx'
import { HomePage } from '../home/HomePage.tsx'
import type { EntityType } from '../model/index.ts'
import { type SectionEntity, sectionEntities, sections } from '../ui/screens/sections.ts'
import { lazyImport, screenImport } from '../ui/waiting/lazy.tsx'
import { NoAccessPage } from './NoAccessPage.tsx'

const ApiExplorer = lazyImport(() => import('./ApiExplorer.tsx'), 'ApiExplorer')
const CalendarPage = screenImport(() => import('../calendar/page/CalendarPage.tsx'), 'CalendarPage')
const EntityListPage = screenImport(() => import('../lists/EntityListPage.tsx'), 'EntityListPage')
const FilePage = screenImport(() => import('../filePages/FilePage.tsx'), 'FilePage')
const FileSearchPage = screenImport(() => import('../search/FileSearchPage.tsx'), 'FileSearchPage')
const MorePage = screenImport(() => import('../navigation/controlCenter/MorePage.tsx'), 'MorePage')
const NotificationsPage = lazyImport(
  () => import('../navigation/notifications/NotificationsPage.tsx'),
  'NotificationsPage',
)
const PdfEditorRoute = lazyImport(() => import('../masks/files/pdfEditor/PdfEditorRoute.tsx'), 'PdfEditorRoute')
const ProfilePage = screenImport(() => import('../navigation/userMenu/ProfilePage.tsx'), 'ProfilePage')
const StatisticPage = lazyImport(() => import('../time/statistics/StatisticPage.tsx'), 'StatisticPage')
const TimeTrackingPage = lazyImport(() => import('../time/page/TimeTrackingPage.tsx'), 'TimeTrackingPage')
const VacationPage = lazyImport(() => import('../time/absences/VacationPage.tsx'), 'VacationPage')

/** The first page after sign-in. */
export const startPath = '/home'

/** Home page widgets from other folders. */
const homeWidgets = {
  calendarWidget: CalendarWidget,
  timeTracker: lazyImport(() => import('../time/tracker/TimeTrackerWidget.tsx'), 'TimeTrackerWidget'),
}

/** The address of a record's page; undefined if there is none. */
export function recordPath(entity: EntityType, id: number | string) {
  return entity in sections ? `/${sections[entity as SectionEntity].segment}/${id}` : undefined
}

const sectionPages = sectionEntities.flatMap((entity) => {
  const { segment } = sections[entity]
  const search = <FileSearchPage key={entity} entity={entity} />
  return [
    [`/${segment}`, search],
    // The same page, with a form over it.
    [`/${segment}/details/*`, search],
    [`/${segment}/:id/*`, <FilePage key={entity} type={entity} />],
  ]
})

/**
 * The pages for signed-in users. Paths omit the tenant, with which each address begins. The most specific pattern
 * counts.
 */
const pages: Record<string, ReactElement | null> = {
  ...Object.fromEntries(sectionPages),
  // Includes addresses of forms over the page.
  '/home/*': <HomePage widgets={homeWidgets} />,
  '/more': <MorePage />,
  '/more/details/settings/calendar': <MorePage />,
  '/more/calendar': <CalendarPage />,
  '/more/notifications': <NotificationsPage />,
  '/more/pdf-editor/:entityType/:entityId/:docId': <PdfEditorRoute />,
  '/more/profile': <ProfilePage />,
  '/more/statistic': <StatisticPage />,
  '/more/statistic/:statisticType': <StatisticPage />,
  '/more/timetracking': <TimeTrackingPage />,
  '/more/vacation': <VacationPage />,
  '/more/entity/:entityType/*': <EntityListPage />,
  '/:fileType/:fileId/entity/:entityType/*': <EntityListPage />,
  // A form without a page behind it.
  '/empty/details/:entityType/*': null,
  '/graphql': <ApiExplorer />,
  '/error': <NoAccessPage />,
}

export const hasPage = (path: string) => Object.keys(pages).some((pattern) => matchPath(pattern, path))

export const pageRoutes = [
  ...Object.entries(pages).map(([path, element]) => ({ path: `/:${TENANT_PARAM}${path}`, element })),
  { path: '*', element: <TenantNavigate to={startPath} replace /> },
]
