import { Suspense } from 'react'
import { Navigate, useLocation } from 'react-router'
import { TenantNavigate, useTenant, useTenantLocation, withTenantPath } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { ScreensProvider } from '../ui/screens.tsx'
import { MainLayout } from './MainLayout.tsx'
import { Nest } from './Nest.tsx'
import { AuthenticatedRoutes } from './routes.tsx'
import { screens } from './screens.ts'
import { pageProviders, sessionProviders, tenantProviders } from './shellProviders.tsx'

/** Everything that a signed-in user sees. */
export function AuthenticatedShell() {
  return (
    <Nest providers={sessionProviders}>
      <TenantShell />
    </Nest>
  )
}

/** Who is not where he may be is sent there. */
function TenantShell() {
  const user = useUser()
  const { activeTenant, activeTenantData } = useTenant()
  const { from } = useLocation().state ?? {}
  const { pathname } = useTenantLocation()

  if (activeTenant === null) {
    const home = withTenantPath('/home', user?.mandanten[0]?.code)
    return <Navigate to={from?.pathname.startsWith('/t-') ? from : home} replace />
  }
  if (!activeTenantData && pathname.split('/')[1] !== 'error') return <TenantNavigate to="/error" replace />

  return (
    // Another tenant is another company: nothing of the last one stays on the screen.
    <div id="tnw-root" key={activeTenant}>
      <div id="portal" />
      <ScreensProvider screens={screens}>
        <Nest providers={tenantProviders}>
          <Nest providers={pageProviders}>
            <MainLayout>
              <Suspense>
                <AuthenticatedRoutes />
              </Suspense>
            </MainLayout>
          </Nest>
        </Nest>
      </ScreensProvider>
    </div>
  )
}
