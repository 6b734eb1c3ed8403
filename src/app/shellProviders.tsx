import { BinaryTransferProvider } from '../core/binaryTransfer.tsx'
import { CompanyLogoProvider } from '../core/companyLogo.tsx'
import { PageZoomProvider } from '../core/pageZoom.tsx'
import { ReplicationStateProvider } from '../core/replicationState.tsx'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { TenantProvider } from '../core/tenant.tsx'
import { ApiClientProvider } from '../data/apiClient.tsx'
import { CustomBackgroundsProvider } from '../data/backgrounds.tsx'
import { DocumentClassesContextProvider } from '../data/documentClasses.tsx'
import { EntityEventsContextProvider } from '../data/events.tsx'
import { EntityJsonSchemasProvider } from '../data/jsonSchemas.tsx'
import { UsersContextProvider } from '../data/users.tsx'
import { DialogsProvider } from '../ui/layers/dialogs.tsx'
import { AppThemeProvider } from '../ui/look/AppThemeProvider.tsx'
import { MobileNavigationVisibilityProvider } from '../ui/screens/mobileNavigationVisibility.tsx'
import { RoutesMetaProvider } from '../ui/screens/routesMeta.tsx'
import { DemoModeProvider } from './DemoModeProvider.tsx'
import { DragAndDropProvider } from './DragAndDropProvider.tsx'
import type { Provider } from './Nest.tsx'
import { SessionActionsProvider } from './SessionActionsProvider.tsx'
import { VersionGuard } from './version/VersionGuard.tsx'

/** Providers for a signed-in user, independent of the tenant; the first is the outermost. */
export const sessionProviders: Provider[] = [
  AppThemeProvider,
  SessionActionsProvider,
  TenantProvider,
  VersionGuard,
  ApiClientProvider,
  EntityEventsContextProvider,
]

/** Providers for the pages and overlays of one tenant. They are created again for another tenant. */
export const tenantProviders: Provider[] = [
  ReplicationStateProvider,
  SettingsProvider,
  DemoModeProvider,
  EntityJsonSchemasProvider,
  PageZoomProvider,
  CustomBackgroundsProvider,
  CompanyLogoProvider,
  BinaryTransferProvider,
  DocumentClassesContextProvider,
  DragAndDropProvider,
  UsersContextProvider,
  // Dialogs only have access to the providers above this one.
  DialogsProvider,
]

/** Providers for pages only. Dialogs and drawers have no access to them. */
export const pageProviders: Provider[] = [MobileNavigationVisibilityProvider, RoutesMetaProvider]
