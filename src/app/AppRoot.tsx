import { Suspense, useEffect, useEffectEvent } from 'react'
import { Navigate, Route, Routes, useLocation } from 'react-router'
import { initAnalytics } from '../core/analytics.ts'
import { setErrorReportUser } from '../core/errorReporting.ts'
import { useIsSessionEnded, useUser } from '../core/user.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'
import { LoginPage } from './login/LoginPage.tsx'
import { SignInAgain } from './login/SignInAgain.tsx'

export const AuthenticatedShell = lazyImport(() => {
  const shell = import('./AuthenticatedShell.tsx')
  // The page with which a user begins comes right behind the frame. A failure is told when it is shown.
  import('../home/HomePage.tsx').catch(() => {})
  return shell
}, 'AuthenticatedShell')

export function AppRoot() {
  const user = useUser()
  const isEnded = useIsSessionEnded()
  useReportedUser()
  if (user)
    return (
      <>
        <Suspense>
          <AuthenticatedShell />
        </Suspense>
        {isEnded && <SignInAgain />}
      </>
    )
  if (isEnded) return <Navigate to="/" replace />
  const loginPage = <LoginPage onStart={() => void AuthenticatedShell.preload()} />
  return (
    <Routes>
      <Route path="/" element={loginPage} />
      <Route path="/login" element={loginPage} />
      <Route path="*" element={<ToLogin />} />
    </Routes>
  )
}

/** Remembers the address, so that signing in leads there. */
const ToLogin = () => <Navigate to="/login" state={{ from: useLocation() }} replace />

/** Analytics and error reports name the user by his numbers. */
function useReportedUser() {
  const user = useUser()
  const { benutzerCode, kundennummer } = user ?? {}
  const reportUser = useEffectEvent(() => void setErrorReportUser(user))
  // The user's record changes with every new token; he himself does not.
  // oxlint-disable-next-line react/exhaustive-deps
  useEffect(() => {
    initAnalytics({ userId: benutzerCode, customerId: kundennummer })
    reportUser()
  }, [benutzerCode, kundennummer])
}
