import { AutoInvalidationProvider } from '../core/autoInvalidation.tsx'
import { TenantProvider } from '../core/tenant.tsx'
import { UserProvider } from '../core/user.tsx'
import { ApiClientProvider } from '../data/apiClient.tsx'
import { EntityEventsContextProvider } from '../data/events.tsx'
import { AppThemeProvider } from '../ui/AppThemeProvider.tsx'
import { DialogsProvider } from '../ui/dialogs.tsx'
import { ThemeModeProvider } from '../ui/theme.tsx'
import type { Provider } from './Nest.tsx'
import { VersionGuard } from './version/VersionGuard.tsx'

/** Around everything, the sign-in page too; the outermost first. */
export const bootProviders: Provider[] = [
  ThemeModeProvider,
  AppThemeProvider,
  UserProvider,
  TenantProvider,
  VersionGuard,
  ApiClientProvider,
  AutoInvalidationProvider,
  EntityEventsContextProvider,
  DialogsProvider,
]

/** Around the pages and overlays of a signed-in user; built anew for each tenant. */
export const shellProviders: Provider[] = []

/** Around the pages only: overlays do not see these. */
export const pageProviders: Provider[] = []
