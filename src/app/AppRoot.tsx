import { lazy, Suspense } from 'react'
import { Route, Routes } from 'react-router'
import { TENANT_PARAM, useTenant } from '../core/tenant.tsx'
import { LoginPage } from './login/LoginPage.tsx'

const AuthenticatedShell = lazy(async () => ({
  default: (await import('./AuthenticatedShell.tsx')).AuthenticatedShell,
}))

export function AppRoot() {
  const { activeTenant } = useTenant()
  return (
    // Another tenant is another company: nothing of the last one stays on the screen.
    <div id="tnw-root" key={activeTenant}>
      <div id="portal" />
      <Suspense>
        <Routes>
          <Route path={`/:${TENANT_PARAM}/*`} element={<AuthenticatedShell />} />
          <Route path="*" element={<LoginPage />} />
          <Route path="/login" element={<LoginPage />} />
        </Routes>
      </Suspense>
    </div>
  )
}
