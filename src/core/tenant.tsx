import { Capacitor } from '@capacitor/core'
import { createContext, type ReactNode, type Ref, use, useCallback, useEffect, useMemo } from 'react'
import {
  Link,
  type LinkProps,
  Navigate,
  type NavigateFunction,
  type NavigateOptions,
  type NavigateProps,
  type Path,
  type To,
  useLocation,
  useNavigate,
} from 'react-router'
import { invariant } from '../lib/invariant.ts'
import { changeTenantAction, useDispatch } from './actions.ts'
import { useUser } from './user.tsx'

/** One of the companies that the user works for; the first segment of every signed-in path names it: "/t-3/customers". */
interface Tenant {
  id: number
  name: string
  country: string
}

interface TenantState {
  /** The number of the tenant that the address names; null while nobody is signed in. */
  activeTenant: number | null
  /** Undefined when the user does not belong to the tenant in the address. */
  activeTenantData?: Tenant
  tenants: Tenant[]
  /** Goes to another tenant's start page. */
  setActiveTenant: (tenant: number) => void
}

const TenantContext = createContext({} as TenantState)
export const useTenant = () => use(TenantContext)

/** The address alone says which tenant is active, so a link, a reload and a step back in the history all lead there. */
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

/** Hands the router's way to go somewhere to the pages: they would get a new one with every address, and be drawn again for it. */
export const SteadyNavigation = ({ children }: { children: ReactNode }) => (
  <NavigateContext value={useNavigate()}>{children}</NavigateContext>
)

/** The route parameter that holds the first segment, "t-3". */
export const TENANT_PARAM = 'tenantId'

export function parseTenantPath(path: string): { tenant?: number; restPath: string } {
  const [, tenant, restPath] = /^\/t-(\d+)(?:(\/.*))?$/.exec(path) ?? []
  return tenant === undefined ? { restPath: path } : { tenant: Number(tenant), restPath: restPath ?? '/' }
}

/** Puts the tenant before an absolute path; relative ones stay. A path that names a tenant already would get a second one. */
export function withTenantPath<T extends To>(target: T, tenant: number | null | undefined): T {
  const prefix = (path: string) => (path.startsWith('/') ? `/t-${tenant}${path}` : path)
  if (tenant === null || tenant === undefined) return target
  if (typeof target === 'string') return prefix(target) as T
  return target.pathname === undefined
    ? target
    : ({ ...(target as Partial<Path>), pathname: prefix(target.pathname) } as T)
}

/** Where a link leads: in the active tenant, in another, or (null) outside of all. */
interface InTenant {
  tenant?: number | null
}

const useTenantPath = (to: To, tenant: InTenant['tenant']) => {
  const { activeTenant } = useTenant()
  return withTenantPath(to, tenant === undefined ? activeTenant : tenant)
}

/** The phone's app has no tabs: what would open in one of its own takes the place of the page. */
const hasTabs = () => !Capacitor.isNativePlatform()

export function TenantLink({ tenant, to, target, ...props }: LinkProps & InTenant & { ref?: Ref<HTMLAnchorElement> }) {
  return <Link {...props} target={hasTabs() ? target : undefined} to={useTenantPath(to, tenant)} />
}

export function TenantNavigate({ tenant, to, ...props }: NavigateProps & InTenant) {
  return <Navigate {...props} to={useTenantPath(to, tenant)} />
}

/** Goes to a path of the active tenant (or of `options.tenant`), or so many steps through the history. */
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

/** Opens a path of the active tenant, or of another, beside this page. */
export function useOpenInNewTab() {
  const navigate = useTenantNavigate()
  const { activeTenant } = useTenant()
  return (path: string, tenant = activeTenant) => {
    if (hasTabs()) window.open(withTenantPath(path, tenant), '_blank', 'noopener')
    else navigate(path, { tenant })
  }
}

/** The location as the screens know it: without the tenant in its path. */
export function useTenantLocation() {
  const location = useLocation()
  return useMemo(() => {
    const { tenant, restPath } = parseTenantPath(location.pathname)
    return { ...location, pathname: restPath, tenant }
  }, [location])
}

export const useActivePathname = () => ({ activePathname: useTenantLocation().pathname })
