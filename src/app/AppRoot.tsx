import { Suspense, useEffect, useEffectEvent } from 'react'
import { Navigate, Route, Routes, useLocation } from 'react-router'
import { initAnalytics } from '../core/analytics.ts'
import { setErrorReportUser } from '../core/errorReporting.ts'
import { useEndedUser, useHasSignedOut, useIsSessionEnded, useUser } from '../core/user.tsx'
import { useRoomForKeyboard } from '../ui/screens/screenKeyboard.ts'
import { useUnseenTools } from '../ui/screens/unseenTools.ts'
import { lazyImport, screenImport } from '../ui/waiting/lazy.tsx'

export const AuthenticatedShell = lazyImport(() => import('./AuthenticatedShell.tsx'), 'AuthenticatedShell')
export const LoginPage = screenImport(() => import('./login/LoginPage.tsx'), 'LoginPage')
const SignInAgain = screenImport(() => import('./login/SignInAgain.tsx'), 'SignInAgain')

export function AppRoot() {
  const user = useUser()
  const isEnded = useIsSessionEnded()
  useReportedUser()
  useRoomForKeyboard()
  useUnseenTools()
  if (user)
    return (
      <>
        <Suspense>
          <AuthenticatedShell />
        </Suspense>
        <Suspense>{isEnded && <SignInAgain />}</Suspense>
      </>
    )
  if (isEnded) return <Navigate to="/" replace />
  const loginPage = <LoginPage onStart={() => void AuthenticatedShell.preload()} />
  return (
    <Suspense>
      <Routes>
        <Route path="/" element={loginPage} />
        <Route path="/login" element={loginPage} />
        <Route path="*" element={<ToLogin />} />
      </Routes>
    </Suspense>
  )
}

/**
 * Keeps the address, to return to it after sign-in. After signing out, the next user starts at home, and so does a
 * colleague after an ended session.
 */
function ToLogin() {
  const from = useLocation()
  const owner = useEndedUser()
  return <Navigate to="/login" state={useHasSignedOut() ? null : { from, owner }} replace />
}

/** Identifies the user in analytics and error reports by number. */
function useReportedUser() {
  const user = useUser()
  const { benutzerCode, kundennummer } = user ?? {}
  const reportUser = useEffectEvent(() => void setErrorReportUser(user))
  // `user` is a new object after each token refresh, so only the numbers are compared.
  useEffect(() => {
    initAnalytics({ userId: benutzerCode, customerId: kundennummer })
    reportUser()
  }, [benutzerCode, kundennummer])
}
