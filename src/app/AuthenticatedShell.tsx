import { Capacitor } from '@capacitor/core'
import { type ReactNode, Suspense, useEffect, useMemo, useState } from 'react'
import { matchRoutes, Navigate, useLocation, useRoutes } from 'react-router'
import { isSameUser } from '../core/database.ts'
import { appConfig } from '../core/deployment.ts'
import { forgetPageStarts } from '../core/pageStart.ts'
import { parseTenantPath, TenantNavigate, useTenant, useTenantLocation, withTenantPath } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useFirstRequests } from '../data/firstRequest.ts'
import { storeList } from '../lib/storedList.ts'
import type { EntityType } from '../model/index.ts'
import { MainLayout } from '../navigation/MainLayout.tsx'
import { CrashBoundary } from '../ui/crash/CrashBoundary.tsx'
import { LayerNavigation } from '../ui/layers/layers.tsx'
import { claimPlaces, forgetPlaces } from '../ui/screens/keptPlaces.tsx'
import { type Screen, ScreensProvider } from '../ui/screens/screens.tsx'
import { ForcedShareBaseUrlContext, ShellOverlayStateContext } from '../ui/screens/shellState.ts'
import { LeftBehind } from '../ui/stack/LeftBehind.tsx'
import { forgetInput, restoreInput } from '../ui/stack/leaving.ts'
import { OverlayRoutes } from '../ui/stack/OverlayRoutes.tsx'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { useConnectivityNotice } from './connectivity.ts'
import { Nest } from './Nest.tsx'
import { OVERLAY_ROUTES } from './overlayRoutes.tsx'
import { pageRoutes, startPath } from './routes.tsx'
import { screens } from './screens.ts'
import { pageProviders, sessionProviders, tenantProviders } from './shellProviders.tsx'

/**
 * Loads the code of the page at this address. Otherwise React would first draw the frame without it, and again for each
 * part that arrives. The page below a form can wait.
 */
export async function loadFirstPage() {
  const { pathname } = location
  if (pathname.includes('/details/')) return
  const page = matchRoutes(pageRoutes, pathname)![0]!.route.element?.type as Screen<object> | undefined
  const [, list] = /\/entity\/(\w+)/.exec(pathname) ?? []
  await Promise.all([page?.preload?.(), screens.lists[list as EntityType]?.preload?.()])
}

export function AuthenticatedShell() {
  const { baseUrl, benutzerCode } = useUser() ?? {}
  const user = `${baseUrl} ${benutzerCode}`
  // Runs once, before the first page is drawn.
  useState(() => claimPlaces(user))
  useEffect(() => restoreInput(user), [user])
  useEffect(() => forgetUser, [])
  return (
    <Nest providers={sessionProviders}>
      <TenantShell />
    </Nest>
  )
}

/** The page of a signed-in user at the address "/". The script in `index.html` opens it without waiting for the program. */
const HOME = 'home'

/** Clears what the next user of this browser must not see. */
function forgetUser() {
  forgetInput()
  forgetPlaces()
  forgetPageStarts()
  localStorage.removeItem(HOME)
  // The API explorer stores the queries under its own names.
  for (const name of Object.keys(localStorage)) if (name.startsWith('graphiql:')) localStorage.removeItem(name)
}

/** Shows the screens of a tenant, and redirects users without access to it. */
function TenantShell() {
  useFirstRequests()
  const { activeTenant, activeTenantData, tenants } = useTenant()
  const user = useUser()
  const { from, owner } = useLocation().state ?? {}
  const { pathname } = useTenantLocation()
  const home = withTenantPath(startPath, tenants[0]?.id)
  useEffect(() => storeList(localStorage, HOME, [home]), [home])

  if (activeTenant === null) {
    // The previous user of this browser may have worked for other companies.
    const wanted = from && parseTenantPath(from.pathname).tenant
    const isOwn = (!owner || isSameUser(owner, user)) && tenants.some(({ id }) => id === wanted)
    return <Navigate to={isOwn ? from : home} replace />
  }
  if (!activeTenantData && pathname.split('/')[1] !== 'error') return <TenantNavigate to="/error" replace />

  return (
    // The key resets all screens when the tenant changes, because each tenant is a separate company.
    <div id="tnw-root" key={activeTenant}>
      <div id="portal" />
      {tenantScreens}
    </div>
  )
}

const forcedShareBaseUrl = Capacitor.isNativePlatform() ? appConfig.nativeShareBaseUrl : undefined

const Page = () => useRoutes(pageRoutes)

/** Constant elements, so that a new address only renders the page and not the frame. */
const framedPage = (
  <Nest providers={pageProviders}>
    <MainLayout>
      <PageBoundary>
        <Suspense fallback={<ComingPart />}>
          <Page />
        </Suspense>
      </PageBoundary>
    </MainLayout>
  </Nest>
)
const tenantScreens = (
  <ScreensProvider screens={screens}>
    <Nest providers={tenantProviders}>
      <LeftBehind />
      <ForcedShareBaseUrlContext value={forcedShareBaseUrl}>
        <PageWithOverlays />
      </ForcedShareBaseUrlContext>
    </Nest>
  </ScreensProvider>
)

/** After a crash, another page is shown normally. */
function PageBoundary({ children }: { children: ReactNode }) {
  return <CrashBoundary place={useTenantLocation().pathname}>{children}</CrashBoundary>
}

function PageWithOverlays() {
  const [overlayActive, setOverlayActive] = useState(false)
  const shellState = useMemo(() => ({ overlayActive }), [overlayActive])
  useConnectivityNotice()
  return (
    <ShellOverlayStateContext value={shellState}>
      <LayerNavigation />
      <OverlayRoutes routes={OVERLAY_ROUTES} onOverlayStateChanged={setOverlayActive} />
      {framedPage}
    </ShellOverlayStateContext>
  )
}
