import { Route, Routes } from 'react-router'
import { TenantNavigate } from '../core/tenant.tsx'
import { NoAccessPage } from './NoAccessPage.tsx'
import { startPath } from './paths.ts'

/** The pages of a signed-in user, without the tenant that every path begins with. */
const pages = [
  { path: '/customers/*', element: <h1>Customers</h1> },
  { path: '/suppliers/*', element: <h1>Suppliers</h1> },
  { path: '/empty/details/:entityType/*', element: null },
  { path: '/error', element: <NoAccessPage /> },
]

export function AuthenticatedRoutes() {
  return (
    <Routes>
      {pages.map((page) => (
        <Route key={page.path} {...page} />
      ))}
      <Route path="*" element={<TenantNavigate to={startPath} replace />} />
    </Routes>
  )
}
