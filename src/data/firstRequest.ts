import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { beforePage, currentPlace, forgetRequest, startOf, storeRequests } from '../core/pageStart.ts'
import { useNews } from './events.tsx'
import { askAhead } from './knownAnswers.ts'
import { type AnyRequest, listQueryOf } from './request.ts'

/** The first requests of each page that are not stored yet. */
const begun = new Map<string, (readonly [request: string, size: number])[]>()

/** Stores a request in JSON with which this page starts, for `useFirstRequests`. The page below a form can wait. */
export function useStoredFirstRequest(request: string | undefined, size: number) {
  const [first] = useState(() => {
    const isBelowForm = location.pathname.includes('/details/')
    return request && !isBelowForm && { place: currentPlace(), request, size }
  })
  useEffect(() => {
    if (!first) return
    if (!begun.size) setTimeout(storeBegun)
    begun.set(first.place, [...(begun.get(first.place) ?? []), [first.request, first.size]])
  }, [first])
}

function storeBegun() {
  for (const [place, requests] of begun) storeRequests(place, requests)
  begun.clear()
}

/**
 * Sends the requests with which the page at this address started last time, before the page is drawn. If they still are
 * the same, the page takes over the responses.
 */
export function useFirstRequests() {
  const client = useApolloClient()
  const newsOf = useNews()
  useState(() => {
    const place = currentPlace()
    for (const [request, size] of startOf(place)?.requests ?? []) {
      const { entity, batch } = JSON.parse(request) as AnyRequest
      const context = { batch, ...beforePage }
      askAhead(client, listQueryOf(request, size), context, newsOf(entity), () => forgetRequest(place, request))
    }
  })
}
