import type { ReactNode } from 'react'
import { UserProvider } from '../core/user.tsx'
import { CrashBoundary } from '../ui/crash/CrashBoundary.tsx'
import { ThemeModeProvider } from '../ui/look/theme.tsx'
import { hasUnsavedInput } from '../ui/stack/leaving.ts'
import type { Provider } from './Nest.tsx'

const SessionProvider = ({ children }: { children: ReactNode }) => (
  <UserProvider hasUnsavedChanges={hasUnsavedInput}>{children}</UserProvider>
)

/**
 * Providers of the whole program, including the sign-in page; the first is the outermost. Those that only signed-in
 * users need are in `AuthenticatedShell`.
 */
export const bootProviders: Provider[] = [ThemeModeProvider, SessionProvider, CrashBoundary]
