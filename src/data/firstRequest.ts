import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { BUILD } from '../core/version.ts'
import { storedList, storeList } from '../lib/storedList.ts'
import { useNews } from './events.tsx'
import { askAhead } from './knownAnswers.ts'
import { type AnyRequest, listQueryOf } from './request.ts'

const STORAGE_KEY = 'firstRequests'
const MOST = 10

type Stored = [place: string, request: AnyRequest, size: number]
const readAll = () => storedList<Stored>(localStorage, STORAGE_KEY) ?? []
/** Another build may request other fields. */
const place = () => `${location.pathname}${location.search} ${BUILD}`

/** Stores the request with which the list of this page starts, for `useFirstRequest`. */
export function useStoredFirstRequest({ live: _, ...request }: AnyRequest, size: number, isPage: boolean) {
  const [first] = useState<Stored>(() => [place(), request, size])
  useEffect(() => {
    if (!isPage || first[1].skip) return
    const others = readAll().filter(([place]) => place !== first[0])
    storeList(localStorage, STORAGE_KEY, [...others, first].slice(-MOST))
  }, [first, isPage])
}

/**
 * Sends the request with which the list at this address started last time, before the page is drawn. If it still is the
 * same, the list takes over the response.
 */
export function useFirstRequest() {
  const client = useApolloClient()
  const newsOf = useNews()
  useState(() => {
    const [, request, size] = readAll().find(([known]) => known === place()) ?? []
    if (!request) return
    askAhead(client, listQueryOf(JSON.stringify(request), size), { batch: request.batch }, newsOf(request.entity))
  })
}

/** Clears the requests when the user signs out, because the next user could see what was searched. */
export const forgetFirstRequests = () => localStorage.removeItem(STORAGE_KEY)
