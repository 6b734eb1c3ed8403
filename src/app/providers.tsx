import { UserProvider } from '../core/user.tsx'
import { ThemeModeProvider } from '../ui/theme.tsx'
import type { Provider } from './Nest.tsx'
import { CrashBoundary } from './version/CrashBoundary.tsx'

/** Around everything, the sign-in page too; the outermost first. What only a signed-in user needs stands in `AuthenticatedShell`. */
export const bootProviders: Provider[] = [ThemeModeProvider, UserProvider, CrashBoundary]
