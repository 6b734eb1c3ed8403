import type { ReactNode } from 'react'
import { matchPath, Route, Routes, useLocation, useParams } from 'react-router'
import { TENANT_PARAM, TenantNavigate } from '../core/tenant.tsx'
import { EntityListPage } from '../lists/EntityListPage.tsx'
import type { EntityType } from '../model/index.ts'
import { lazyImport, screenImport } from '../ui/lazy.tsx'
import { lists } from './lists.ts'
import { NoAccessPage } from './NoAccessPage.tsx'

const ApiExplorer = lazyImport(() => import('./ApiExplorer.tsx'), 'ApiExplorer')
const MorePage = screenImport(() => import('../navigation/controlCenter/MorePage.tsx'), 'MorePage')
const NotificationsPage = lazyImport(
  () => import('../navigation/notifications/NotificationsPage.tsx'),
  'NotificationsPage',
)
const ProfilePage = lazyImport(() => import('../navigation/userMenu/ProfilePage.tsx'), 'ProfilePage')

/** Where a signed-in user begins. */
export const startPath = '/customers'
// `AppRoot` has fetched its list beside the frame: both are drawn together.
void lists.customer?.preload?.()

/** Entities that have pages of their own, and the segment these begin with. */
const filePages: Partial<Record<EntityType, string>> = { customer: 'customers', supplier: 'suppliers' }

/** Where a record is shown; undefined when nothing shows it yet. */
export function recordPath(entity: EntityType, id: number | string) {
  const segment = filePages[entity]
  return segment && `/${segment}/${id}`
}

/** The pages of a signed-in user, without the tenant that every path begins with. The most specific pattern counts. */
const pages: Record<string, ReactNode> = {
  '/customers/*': <EntityListPage entity="customer" />,
  '/customers/:id': <RecordOverList entity="customer" />,
  '/suppliers/*': <EntityListPage entity="supplier" />,
  '/suppliers/:id': <RecordOverList entity="supplier" />,
  '/more': <MorePage />,
  '/more/notifications': <NotificationsPage />,
  '/more/profile': <ProfilePage />,
  '/more/entity/:entityType/*': <EntityListPage />,
  '/:fileType/:fileId/entity/:entityType/*': <EntityListPage />,
  // A form with no page behind it.
  '/empty/details/:entityType/*': null,
  '/graphql': <ApiExplorer />,
  '/error': <NoAccessPage />,
}

export const hasPage = (path: string) => Object.keys(pages).some((pattern) => matchPath(pattern, path))

export function AuthenticatedRoutes() {
  return (
    <Routes>
      {Object.entries(pages).map(([path, page]) => (
        <Route key={path} path={`/:${TENANT_PARAM}${path}`} element={page} />
      ))}
      <Route path="*" element={<TenantNavigate to={startPath} replace />} />
    </Routes>
  )
}

/** Until a record has a page of its own, its address opens its form over the list. */
function RecordOverList({ entity }: { entity: EntityType }) {
  const { id } = useParams()
  const { search } = useLocation()
  return <TenantNavigate to={`/${filePages[entity]}/details/${entity}/${id}${search}`} replace />
}
