import { Route, Routes } from 'react-router'
import { TENANT_PARAM, TenantNavigate } from '../core/tenant.tsx'
import { EntityListPage } from '../lists/EntityListPage.tsx'
import { listLink } from '../tables/listSettings.ts'
import { NoAccessPage } from './NoAccessPage.tsx'
import { startPath } from './paths.ts'

/** The pages of a signed-in user, without the tenant that every path begins with. */
const pages = [
  { path: '/more/entity/:entityType/*', element: <EntityListPage /> },
  { path: '/:fileType/:fileId/entity/:entityType/*', element: <EntityListPage /> },
  { path: '/customers/*', element: <TenantNavigate to={listLink('customer')} replace /> },
  { path: '/suppliers/*', element: <h1>Suppliers</h1> },
  { path: '/empty/details/:entityType/*', element: null },
  { path: '/error', element: <NoAccessPage /> },
]

export function AuthenticatedRoutes() {
  return (
    <Routes>
      {pages.map(({ path, element }) => (
        <Route key={path} path={`/:${TENANT_PARAM}${path}`} element={element} />
      ))}
      <Route path="*" element={<TenantNavigate to={startPath} replace />} />
    </Routes>
  )
}
