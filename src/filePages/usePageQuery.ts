import { useState } from 'react'
import { useLocation, useSearchParams } from 'react-router'

/** The query parameters of the page. While a form is open, the address contains those of the form instead. */
export function usePageQuery() {
  const { pathname } = useLocation()
  const [query, setQuery] = useSearchParams()
  const [own, setOwn] = useState(query)
  if (own !== query && !pathname.includes('/details/')) setOwn(query)
  return [own, setQuery] as const
}
