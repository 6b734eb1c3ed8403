import { type ComponentProps, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { mergeRefs } from '../../lib/dom.ts'
import { storedList, storeList } from '../../lib/storedList.ts'

const NAME = 'places'
/** The number of stored places. Few users go further back. */
const MOST = 100

const readPlaces = () => storedList<[entry: string, place: unknown]>(sessionStorage, NAME) ?? []

/** Returns what the user left in an entry of the browser's history. */
export const placeOf = <Place,>(entry: string | undefined) =>
  readPlaces().find(([key]) => key === entry)?.[1] as Place | undefined

/** Stores what the user leaves in an entry of the browser's history, so that Back restores it, even after a reload. */
export function keepPlace(entry: string, place: unknown) {
  const others = readPlaces().filter(([key]) => key !== entry)
  storeList(sessionStorage, NAME, [...others, [entry, place]].slice(-MOST))
}

/** Clears all places when the user signs out, because the next user could see what was searched. */
export const forgetPlaces = () => sessionStorage.removeItem(NAME)

const OWNER = 'placesOwner'
/** Clears the places of another user, who has signed out in another tab while this one showed another website. */
export function claimPlaces(user: string) {
  if (sessionStorage.getItem(OWNER) !== user) forgetPlaces()
  sessionStorage.setItem(OWNER, user)
}

/** A form that opens over a new page also changes the address of the entry below it, so the key alone is not enough. */
function useEntry(name: string) {
  const { key, pathname } = useLocation()
  return `${key} ${pathname} ${name}`
}

/** Like `useState`, but after Back or Forward the page starts with the value that the user left there. */
export function useKeptState<Value>(name: string, initial: Value) {
  const entry = useEntry(name)
  const [value, setValue] = useState(() => placeOf<Value>(entry) ?? initial)
  useEffect(() => keepPlace(entry, value), [entry, value])
  return [value, setValue] as const
}

interface Props extends ComponentProps<'div'> {
  /** Distinguishes the areas of a page. */
  name?: string
}

/**
 * The part of a page that scrolls. After Back or Forward it returns to where the user left it. It is a component, so that
 * a changed address does not redraw the page.
 */
export function PageScroller({ name = 'scroll', ref, ...area }: Props) {
  const entry = useEntry(name)
  const own = useRef<HTMLDivElement>(null)
  const bothRefs = useMemo(() => mergeRefs(own, ref), [ref])
  useLayoutEffect(() => keepScroll(own.current!, entry), [entry])
  return <div {...area} ref={bothRefs} />
}

function keepScroll(area: HTMLElement, entry: string) {
  const kept = placeOf<number>(entry)
  // Read while scrolling: when the user leaves, the next content may already have moved the area.
  let top = kept ?? area.scrollTop
  const returning = new AbortController()
  const leaving = new AbortController()
  const { signal } = leaving
  if (kept) scrollBack(area, kept, returning)
  else returning.abort()
  const note = () => {
    if (returning.signal.aborted) top = area.scrollTop
  }
  // An unchanged place would push that of another page out of the storage.
  const leave = () => {
    if (top !== (kept ?? 0)) keepPlace(entry, top)
  }
  area.addEventListener('scroll', note, { signal })
  window.addEventListener('pagehide', leave, { signal })
  return () => {
    returning.abort()
    leaving.abort()
    leave()
  }
}

/** How long the content of a page may take to load, in ms. */
const LOADING = 10_000

/** Scrolls to the place, and again whenever more content has loaded, until the user does something. */
function scrollBack(area: HTMLElement, top: number, returning: AbortController) {
  const { signal } = returning
  const stop = () => returning.abort()
  for (const input of ['pointerdown', 'wheel', 'keydown'])
    window.addEventListener(input, stop, { capture: true, passive: true, signal })
  setTimeout(stop, LOADING)
  let height: number
  const look = () => {
    if (signal.aborted) return
    if (area.scrollHeight !== height) {
      height = area.scrollHeight
      area.scrollTop = top
    }
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}
