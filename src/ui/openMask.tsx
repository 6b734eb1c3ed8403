import { createContext, type ReactNode, useMemo } from 'react'
import { useTenantNavigate } from '../core/tenant.tsx'
import { useRequired } from '../lib/useRequired.ts'
import type { OnOpenMask, OpenMaskRequest } from './screens.tsx'

/** The id segment of a path, and the id of a form, while a record is being created. */
export const NEW_RECORD_ID = 'new'

const OpenMaskContext = createContext<OnOpenMask | null>(null)

/** Says how lists and previews below it open the form of a record. Hand in a constant or memoised value. */
export function OpenMaskProvider({ onOpenMask, children }: { onOpenMask: OnOpenMask; children: ReactNode }) {
  return <OpenMaskContext value={onOpenMask}>{children}</OpenMaskContext>
}

export const useOpenMask = () =>
  useRequired(OpenMaskContext, 'context is null. Make sure you wrapped your component with <OpenMaskProvider />')

/** The address of a form over the page of a path, in the place of another form that is open there. */
export function maskPath(path: string, { entity, id, template, openTab, params }: OpenMaskRequest) {
  const [page] = path.split('/details/') as [string]
  // "/more/entity/customer/details/5" says once what "/customers/details/customer/5" says with the form.
  const [, listed] = /\/entity\/([^/(]+)[^/]*$/.exec(page) ?? []
  const form = [page, 'details', ...(entity === listed ? [] : [entity]), id ?? NEW_RECORD_ID].join('/')
  const query = new URLSearchParams()
  if (template) query.set('template', `${template.entity}:${template.id}`)
  for (const [name, value] of Object.entries({ openTab, ...params })) if (value) query.set(name, value)
  return query.size > 0 ? `${form}?${query}` : form
}

/** Forms open over the page, at addresses below its own. */
export function useOpenOverPage(path: string): OnOpenMask {
  const navigate = useTenantNavigate()
  return useMemo(() => {
    const getHref = (request: OpenMaskRequest) => maskPath(path, request)
    return { getHref, handler: (request) => navigate(getHref(request)) }
  }, [path, navigate])
}
