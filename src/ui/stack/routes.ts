import { useCallback, useState } from 'react'
import { matchPath, useLocation } from 'react-router'
import { useTenant, useTenantLocation, useTenantNavigate, withTenantPath } from '../../core/tenant.tsx'
import { maskPath } from '../screens/openMask.tsx'
import type { OpenMaskRequest } from '../screens/screens.tsx'
import { KEEPS_VIEW } from './leaving.ts'
import { useStackPlace } from './StackProvider.tsx'

/** Matches the path of an address. Its parameters are decoded, as those of pages are. */
export const matchAddress = <Route extends string>(route: Route, pathname: string) =>
  matchPath(route, decodePath(pathname))

function decodePath(path: string) {
  try {
    const decode = (segment: string) => decodeURIComponent(segment).replaceAll('/', '%2F')
    return path.split('/').map(decode).join('/')
  } catch {
    return path
  }
}

/** The parameters of the address that opened this view; undefined if no address did. */
export function useStackRouteMatch() {
  const { route } = useStackPlace()
  const { pathname } = useTenantLocation()
  return (route && matchAddress(route, pathname)) || undefined
}

/**
 * Returns a function for a form to call after creating its record. It puts the record's id into the address and updates
 * the header.
 */
export function useOnEntityCreated(isCreateMode: boolean) {
  const { route, updateCurrent } = useStackPlace()
  const { pathname } = useTenantLocation()
  const navigate = useTenantNavigate()
  return useCallback(
    (id: number | string, title: string) => {
      const path = pathname.replace(/\/new(?=\/|$)/, `/${id}`)
      // Without a route, the address belongs to a form below this one.
      if (isCreateMode && route && path !== pathname) navigate(path, { replace: true, state: KEEPS_VIEW })
      updateCurrent((item) => ({ ...item, subTitle: title, breadcrumbTitle: title }))
    },
    [isCreateMode, route, pathname, navigate, updateCurrent],
  )
}

/** Opens a form over another page. Closing the form leads to that page, although the user has not visited it before. */
export function useOpenOverNewPage() {
  const { activeTenant } = useTenant()
  const navigate = useTenantNavigate()
  return useCallback(
    (page: string, form: OpenMaskRequest) => {
      // The router is not notified: it reads the address when the user goes back.
      history.replaceState(history.state, '', withTenantPath(page, activeTenant))
      navigate(maskPath(page, form))
    },
    [activeTenant, navigate],
  )
}

/** False on the first page of a visit, where a step back would leave the application. */
export function useCanGoBack() {
  const { key } = useLocation()
  // Read once per page: while a step back closes a layer, the browser is briefly on the previous page.
  const [page, setPage] = useState<{ key: string; canGoBack: boolean }>()
  if (page?.key === key) return page.canGoBack
  const canGoBack = history.state?.idx !== 0
  setPage({ key, canGoBack })
  return canGoBack
}
