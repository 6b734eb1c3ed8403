import { useState } from 'react'
import { useNavigationType } from 'react-router'
import { TenantNavigate, useActivePathname } from '../core/tenant.tsx'
import type { SearchableEntity } from '../ui/globalSearch/useGlobalSearch.ts'
import { useRoutesMeta } from '../ui/screens/routesMeta.tsx'
import { sections } from '../ui/screens/sections.ts'
import { SearchPage } from './SearchPage.tsx'

/** The start page of customers, suppliers or projects: redirects to the last opened file, or shows the search. */
export function FileSearchPage({ entity }: { entity: SearchableEntity }) {
  const section = sections[entity].segment
  const { states } = useRoutesMeta()
  const { activePathname } = useActivePathname()
  const navigationType = useNavigationType()
  // The browser's Back must not redirect to the file that the user has just left. Only checked when the page opens.
  const [file] = useState(() =>
    navigationType !== 'POP' && activePathname === `/${section}` ? states[section] : undefined,
  )
  return file ? (
    <TenantNavigate to={`/${section}/${file.id}?${new URLSearchParams(file.params)}`} replace />
  ) : (
    <SearchPage entity={entity} />
  )
}
