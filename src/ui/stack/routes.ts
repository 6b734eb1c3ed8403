import { useCallback } from 'react'
import { matchPath, useLocation } from 'react-router'
import { useTenant, useTenantLocation, useTenantNavigate, withTenantPath } from '../../core/tenant.tsx'
import { maskPath } from '../screens/openMask.tsx'
import type { OpenMaskRequest } from '../screens/screens.tsx'
import { KEEPS_VIEW } from './leaving.ts'
import { useStackPlace } from './StackProvider.tsx'

/** The parameters of the address that opened this view; undefined for a view that no address opened. */
export function useStackRouteMatch() {
  const { route } = useStackPlace()
  const { pathname } = useTenantLocation()
  return (route && matchPath(route, pathname)) || undefined
}

/** Called when a form has created its record: the address names the record from then on, and so does the header. */
export function useOnEntityCreated(isCreateMode: boolean) {
  const { updateCurrent } = useStackPlace()
  const { pathname } = useTenantLocation()
  const navigate = useTenantNavigate()
  return useCallback(
    (id: number | string, title: string) => {
      const path = pathname.replace(/\/new(?=\/|$)/, `/${id}`)
      if (isCreateMode && path !== pathname) navigate(path, { replace: true, state: KEEPS_VIEW })
      updateCurrent((item) => ({ ...item, subTitle: title, breadcrumbTitle: title }))
    },
    [isCreateMode, pathname, navigate, updateCurrent],
  )
}

/** Opens a form over a page on which nobody has been yet: closing the form leads there, as if he had come from it. */
export function useOpenOverNewPage() {
  const { activeTenant } = useTenant()
  const navigate = useTenantNavigate()
  return useCallback(
    (page: string, form: OpenMaskRequest) => {
      // The router need not hear of it: it reads the address when somebody comes back.
      history.replaceState(history.state, '', withTenantPath(page, activeTenant))
      navigate(maskPath(page, form))
    },
    [activeTenant, navigate],
  )
}

/** False where the visit began: a step back would leave the application. */
export function useCanGoBack() {
  useLocation()
  return history.state?.idx !== 0
}
