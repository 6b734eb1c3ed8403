import { Suspense } from 'react'
import { Navigate, useLocation } from 'react-router'
import { TenantNavigate, useTenant, useTenantLocation, withTenantPath } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { ScreensProvider } from '../ui/screens.tsx'
import { MainLayout } from './MainLayout.tsx'
import { Nest } from './Nest.tsx'
import { pageProviders, shellProviders } from './providers.tsx'
import { AuthenticatedRoutes } from './routes.tsx'
import { screens } from './screens.ts'

/** Everything that a signed-in user sees. Who may not be here is sent to where he may. */
export function AuthenticatedShell() {
  const user = useUser()
  const { activeTenant, activeTenantData } = useTenant()
  const location = useLocation()
  const { pathname } = useTenantLocation()

  if (!user) return <Navigate to="/login" state={{ from: location }} replace />
  if (activeTenant === null) return <Navigate to={withTenantPath('/home', user.mandanten[0]?.code)} replace />
  if (!activeTenantData && pathname.split('/')[1] !== 'error') return <TenantNavigate to="/error" replace />

  return (
    <ScreensProvider screens={screens}>
      <Nest providers={shellProviders}>
        <Nest providers={pageProviders}>
          <MainLayout>
            <Suspense>
              <AuthenticatedRoutes />
            </Suspense>
          </MainLayout>
        </Nest>
      </Nest>
    </ScreensProvider>
  )
}
