import { parseTenantPath } from '../core/tenant.tsx'
import { ObjectLockProvider } from '../data/locks.tsx'
import type { EntityType } from '../model/index.ts'
import { sectionEntities } from '../ui/screens/sections.ts'
import type { OverlayRoute } from '../ui/stack/OverlayRoutes.tsx'
import { matchAddress } from '../ui/stack/routes.ts'
import { Loadable, lazyImport } from '../ui/waiting/lazy.tsx'
import { EntityMaskRoute, type MaskEntryPoint } from './EntityMaskRoute.tsx'
import { masks } from './masks.ts'

const CalendarSettingsPage = Loadable(
  lazyImport(() => import('../calendar/page/CalendarSettingsPage.tsx'), 'CalendarSettingsPage'),
)
const FileSettings = Loadable(lazyImport(() => import('../crm/infoPanel/FileSettings.tsx'), 'FileSettings'))

const form = (route: string, entryPoint: MaskEntryPoint): OverlayRoute => ({
  route,
  view: <EntityMaskRoute analyticsEntryPoint={entryPoint} />,
  decorator: ObjectLockProvider,
})

/**
 * Addresses that open a form over a page. If several match, the last one counts; of two parameters with the same name,
 * the later one.
 */
export const OVERLAY_ROUTES: OverlayRoute[] = [
  form('/:entityType/details/:subEntityType/:subEntityId', 'fileDetailPageEntityList'),
  form('/home/details/:subEntityType/:subEntityId', 'home'),
  form('/:entityType/:entityId/details/:subEntityType/:subEntityId', 'fileDetailPage'),
  form('/more/entity/:subEntityType/details/:subEntityId', 'entityList'),
  form('/more/entity/:subEntityType/details/:subEntityType/:subEntityId', 'convertViaEntityList'),
  form(
    '/:entityType/:entityId/entity/:subEntityType/details/:subEntityType/:subEntityId',
    'convertViaFileDetailPageEntityList',
  ),
  form('/:entityType/:entityId/entity/:subEntityType/details/:subEntityId', 'fileDetailPageEntityList'),
  ...sectionEntities.flatMap((entity) =>
    ['/:entityType', '/:entityType/:entityId'].map((page) => ({
      route: `${page}/details/file-settings/${entity}`,
      view: <FileSettings entity={entity} />,
    })),
  ),
  { route: '/more/details/settings/calendar', view: <CalendarSettingsPage entryPoint="ControlCenter" /> },
]

// If the page starts with the address of a record, its form loads at once, in parallel with the list below it.
const { restPath } = parseTenantPath(window.location.pathname)
const linked = OVERLAY_ROUTES.map(({ route }) => matchAddress(route, restPath)).findLast(Boolean)
void masks[linked?.params.subEntityType as EntityType]?.preload?.()
