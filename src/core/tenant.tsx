import { Capacitor } from '@capacitor/core'
import {
  createContext,
  type ReactNode,
  type Ref,
  use,
  useCallback,
  useEffect,
  useMemo,
  useSyncExternalStore,
} from 'react'
import {
  Link,
  type LinkProps,
  Navigate,
  type NavigateFunction,
  type NavigateOptions,
  type NavigateProps,
  type Path,
  type To,
  UNSAFE_DataRouterContext,
  useLocation,
  useNavigate,
} from 'react-router'
import { invariant } from '../lib/invariant.ts'
import { PHONE } from '../lib/phone.ts'
import { changeTenantAction, useDispatch } from './actions.ts'
import { useUser } from './user.tsx'

/**
 * One of the companies that the user works for. The first segment of every signed-in path names it: "/t-3/customers".
 */
interface Tenant {
  id: number
  name: string
  country: string
}

interface TenantState {
  /** The number of the tenant in the address; null while no user is signed in. */
  activeTenant: number | null
  /** Undefined when the user does not belong to the tenant in the address. */
  activeTenantData?: Tenant
  tenants: Tenant[]
  /** Opens the start page of another tenant. */
  setActiveTenant: (tenant: number) => void
}

const TenantContext = createContext({} as TenantState)
export const useTenant = () => use(TenantContext)

/**
 * The address alone determines the active tenant, so links, reloads and the browser's Back all lead to the right one.
 */
export function TenantProvider({ children }: { children: ReactNode }) {
  const user = useUser()
  const dispatch = useDispatch()
  const navigate = useNavigate()
  const { tenant } = parseTenantPath(useLocation().pathname)
  const activeTenant = (user && tenant) ?? null
  const mandanten = user?.mandanten

  useEffect(() => dispatch(changeTenantAction(activeTenant)), [dispatch, activeTenant])

  const state = useMemo(() => {
    const tenants = (mandanten ?? []).map(({ code, name, staat }) => ({ id: code, name, country: staat }))
    return {
      activeTenant,
      activeTenantData: tenants.find(({ id }) => id === activeTenant),
      tenants,
      setActiveTenant: (next: number) => void navigate(withTenantPath('/home', next)),
    }
  }, [activeTenant, mandanten, navigate])
  return (
    <TenantContext value={state}>
      <SteadyNavigation>{children}</SteadyNavigation>
    </TenantContext>
  )
}

const NavigateContext = createContext<NavigateFunction>(() =>
  invariant(false, 'A page stands within <SteadyNavigation>'),
)

/**
 * Passes one constant `navigate` function to the pages. The router's own function changes with every address and would
 * redraw them.
 */
export const SteadyNavigation = ({ children }: { children: ReactNode }) => (
  <NavigateContext value={useNavigate()}>{children}</NavigateContext>
)

/** The name of the route parameter with the first segment, "t-3". */
export const TENANT_PARAM = 'tenantId'

export function parseTenantPath(path: string): { tenant?: number; restPath: string } {
  const [, tenant, restPath] = /^\/t-(\d+)(?:(\/.*))?$/.exec(path) ?? []
  return tenant === undefined ? { restPath: path } : { tenant: Number(tenant), restPath: restPath ?? '/' }
}

/** Adds the tenant to an absolute path. Never pass a path that already has one: it would get a second. */
export function withTenantPath<T extends To>(target: T, tenant: number | null | undefined): T {
  const prefix = (path: string) => (path.startsWith('/') ? `/t-${tenant}${path}` : path)
  if (tenant === null || tenant === undefined) return target
  if (typeof target === 'string') return prefix(target) as T
  return target.pathname === undefined
    ? target
    : ({ ...(target as Partial<Path>), pathname: prefix(target.pathname) } as T)
}

/** The tenant of a link: by default the active one; null for pages outside all tenants. */
interface InTenant {
  tenant?: number | null
}

const useTenantPath = (to: To, tenant: InTenant['tenant']) => {
  const { activeTenant } = useTenant()
  return withTenantPath(to, tenant === undefined ? activeTenant : tenant)
}

/** The phone app has no tabs. Links to a new tab open in the same page. */
const hasTabs = () => !Capacitor.isNativePlatform()

/** Whether the screen is that of a phone, where users lose sight of their other tabs. */
const isPhone = () => !!window.matchMedia?.(PHONE).matches

/** On phones all links open in the same page. */
export function TenantLink({ tenant, to, target, ...props }: LinkProps & InTenant & { ref?: Ref<HTMLAnchorElement> }) {
  return (
    <Link {...props} target={target && hasTabs() && !isPhone() ? target : undefined} to={useTenantPath(to, tenant)} />
  )
}

export function TenantNavigate({ tenant, to, ...props }: NavigateProps & InTenant) {
  return <Navigate {...props} to={useTenantPath(to, tenant)} />
}

/** Navigates to a path in the active tenant (or in `options.tenant`), or a number of steps through the history. */
export function useTenantNavigate() {
  const { activeTenant } = useTenant()
  const navigate = use(NavigateContext)
  return useCallback(
    (target: To | number, { tenant, ...options }: NavigateOptions & InTenant = {}) => {
      if (typeof target === 'number') void navigate(target)
      else void navigate(withTenantPath(target, tenant || activeTenant), options)
    },
    [navigate, activeTenant],
  )
}

/** Opens a path of the active or another tenant in a new tab. */
export function useOpenInNewTab() {
  const navigate = useTenantNavigate()
  const { activeTenant } = useTenant()
  return (path: string, tenant = activeTenant) => {
    if (hasTabs()) window.open(withTenantPath(path, tenant), '_blank', 'noopener')
    else navigate(path, { tenant })
  }
}

/** The current location without the tenant in its path. */
export function useTenantLocation() {
  const location = useLocation()
  return useMemo(() => {
    const { tenant, restPath } = parseTenantPath(location.pathname)
    return { ...location, pathname: restPath, tenant }
  }, [location])
}

/**
 * The path that the user has chosen. While the code of a page loads, the other hooks still return the path of the
 * previous page.
 */
export function useChosenPathname() {
  const { pathname } = useLocation()
  const router = use(UNSAFE_DataRouterContext)?.router
  const subscribe = useCallback((listener: () => void) => router?.subscribe(listener) ?? (() => {}), [router])
  const chosen = useSyncExternalStore(subscribe, () => router?.state.location.pathname ?? pathname)
  return parseTenantPath(chosen).restPath
}

export const useActivePathname = () => ({ activePathname: useTenantLocation().pathname })
