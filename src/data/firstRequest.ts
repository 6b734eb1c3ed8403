import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { beforePage } from '../core/earlyRequests.ts'
import { BUILD } from '../core/version.ts'
import { storedList, storeList } from '../lib/storedList.ts'
import { useNews } from './events.tsx'
import { askAhead } from './knownAnswers.ts'
import { type AnyRequest, listQueryOf } from './request.ts'

const STORAGE_KEY = 'firstRequests'
const MOST = 20

type Stored = [place: string, request: string, size: number]
const readAll = () => storedList<Stored>(localStorage, STORAGE_KEY) ?? []
/** Another build may request other fields. */
const place = () => `${location.pathname}${location.search} ${BUILD}`

/** Requests that are not stored yet. Those of a page are stored together, because they replace those of its last visit. */
let begun: Stored[] = []

/** Stores a request in JSON with which this page starts, for `useFirstRequests`. */
export function useStoredFirstRequest(request: string | undefined, size: number) {
  const [first] = useState(() => request && ([place(), request, size] satisfies Stored))
  useEffect(() => {
    if (first && begun.push(first) === 1) setTimeout(storeBegun)
  }, [first])
}

function storeBegun() {
  const others = readAll().filter(([place]) => !begun.some(([begun]) => begun === place))
  storeList(localStorage, STORAGE_KEY, [...others, ...begun].slice(-MOST))
  begun = []
}

/**
 * Sends the requests with which the page at this address started last time, before the page is drawn. If they still are
 * the same, the page takes over the responses.
 */
export function useFirstRequests() {
  const client = useApolloClient()
  const newsOf = useNews()
  useState(() => {
    for (const [known, request, size] of readAll()) {
      if (known !== place()) continue
      const { entity, batch } = JSON.parse(request) as AnyRequest
      askAhead(client, listQueryOf(request, size), { batch, ...beforePage }, newsOf(entity))
    }
  })
}

/** Clears the requests when the user signs out, because the next user could see what was searched. */
export function forgetFirstRequests() {
  begun = []
  localStorage.removeItem(STORAGE_KEY)
}
