import { useState } from 'react'
import { useLocation, useSearchParams } from 'react-router'

/** The parameters of the page itself: while a form lies over it, the address has those of the form. */
export function usePageQuery() {
  const { pathname } = useLocation()
  const [query, setQuery] = useSearchParams()
  const [own, setOwn] = useState(query)
  if (own !== query && !pathname.includes('/details/')) setOwn(query)
  return [own, setQuery] as const
}
