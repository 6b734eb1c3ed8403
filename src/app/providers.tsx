import type { ReactNode } from 'react'
import { UserProvider } from '../core/user.tsx'
import { ThemeModeProvider } from '../ui/look/theme.tsx'
import { hasUnsavedWords } from '../ui/stack/leaving.ts'
import type { Provider } from './Nest.tsx'
import { CrashBoundary } from './version/CrashBoundary.tsx'

const SessionProvider = ({ children }: { children: ReactNode }) => (
  <UserProvider hasUnsavedChanges={hasUnsavedWords}>{children}</UserProvider>
)

/** Around everything, the sign-in page too; the outermost first. What only a signed-in user needs stands in `AuthenticatedShell`. */
export const bootProviders: Provider[] = [ThemeModeProvider, SessionProvider, CrashBoundary]
