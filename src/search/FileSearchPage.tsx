import { useState } from 'react'
import { useNavigationType } from 'react-router'
import { TenantNavigate, useActivePathname } from '../core/tenant.tsx'
import type { SearchableEntity } from '../ui/globalSearch/useGlobalSearch.ts'
import { useRoutesMeta } from '../ui/screens/routesMeta.tsx'
import { sections } from '../ui/screens/sections.ts'
import { SearchPage } from './SearchPage.tsx'

/** The start of a section: back to the file that was open there, else the search for one. */
export function FileSearchPage({ entity }: { entity: SearchableEntity }) {
  const section = sections[entity].segment
  const { states } = useRoutesMeta()
  const { activePathname } = useActivePathname()
  const navigationType = useNavigationType()
  // Who goes back from a file wants to leave it. What happens later on this page leads nobody away.
  const [file] = useState(() =>
    navigationType !== 'POP' && activePathname === `/${section}` ? states[section] : undefined,
  )
  return file ? (
    <TenantNavigate to={`/${section}/${file.id}?${new URLSearchParams(file.params)}`} replace />
  ) : (
    <SearchPage entity={entity} />
  )
}
