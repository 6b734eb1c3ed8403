import { Capacitor } from '@capacitor/core'
import { type ReactNode, useEffect } from 'react'
import { hasTouchScreen, scrollerAround, TEXT_FIELDS, useIsScreenFrom } from '../lib/dom.ts'
import { useShowMobileNavigation } from '../ui/screens/mobileNavigationVisibility.tsx'
import { Later, lazyImport, MissingUnseen } from '../ui/waiting/lazy.tsx'
import { AppHeader } from './AppHeader.tsx'
import css from './MainLayout.module.css'
import { MobileNavigation } from './MobileNavigation.tsx'
import { PullToRefresh } from './PullToRefresh.tsx'
import { useReleaseNotesAfterUpdate } from './releaseNotes/useReleaseNotes.ts'

const DragLayer = lazyImport(() => import('./dragLayer/DragLayer.tsx'), 'DragLayer', MissingUnseen)

const isPhoneApp = Capacitor.isNativePlatform()

/** A constant, so that a page change does not redraw it. */
const header = <AppHeader />

/** The frame of every page: a header on top, or a navigation bar at the bottom on phones. */
export function MainLayout({ children }: { children: ReactNode }) {
  const isWide = useIsScreenFrom('md')
  const hasBar = useShowMobileNavigation()
  useReleaseNotesAfterUpdate()
  useRoomForKeyboard()
  // `main` must keep its position in the tree: otherwise turning a tablet would reset the page.
  return (
    <>
      {isWide && header}
      <main className={css.page} data-frame={isWide ? 'header' : hasBar ? 'bar' : undefined}>
        {isPhoneApp ? <PullToRefresh>{children}</PullToRefresh> : children}
      </main>
      {!isWide && hasBar && <MobileNavigation />}
      <Later>
        <DragLayer />
      </Later>
    </>
  )
}

/**
 * Ends pages, forms and dialogs above the keyboard of a phone, so that their foot stays visible. Most browsers do this
 * themselves, as `index.html` asks them to.
 */
function useRoomForKeyboard() {
  useEffect(() => {
    const view = window.visualViewport
    if (!view) return
    const measure = () => {
      // Zooming in with two fingers also shrinks the visible part.
      const hidden = Math.round(window.innerHeight - (view.height + view.offsetTop) * Math.max(1, view.scale))
      document.documentElement.style.setProperty('--keyboard', `${Math.max(0, hidden)}px`)
    }
    const stop = new AbortController()
    for (const change of ['resize', 'scroll']) view.addEventListener(change, measure, { signal: stop.signal })
    let { width, height } = view
    let tap: Tap | undefined
    const show = () => {
      // The user may read something else when they zoom with two fingers or close the keyboard.
      if (view.scale !== 1) return
      const hasLessRoom = hasTouchScreen() && (view.width !== width || view.height < height)
      if (view.width !== width) tap = undefined
      width = view.width
      height = view.height
      if (hasLessRoom) showFocusedText(tap)
    }
    const keepTap = ({ target, clientY }: PointerEvent) => {
      const field = (target as Element).closest?.(TEXT_FIELDS)
      tap = field ? { field, distance: clientY - field.getBoundingClientRect().top } : undefined
    }
    // The caret moves while the user types.
    const forgetTap = () => {
      tap = undefined
    }
    // With an open keyboard, browsers do not scroll to a tapped field that is half covered by the foot.
    const showTapped = ({ target }: FocusEvent) =>
      hasTouchScreen() && tap?.field === target && requestAnimationFrame(() => showFocusedText(tap))
    document.addEventListener('pointerdown', keepTap, { capture: true, signal: stop.signal })
    document.addEventListener('input', forgetTap, { signal: stop.signal })
    document.addEventListener('focusin', showTapped, { signal: stop.signal })
    view.addEventListener('resize', show, { signal: stop.signal })
    return () => stop.abort()
  }, [])
}

/** Where the user has tapped last, as a distance from the top of the field. */
interface Tap {
  field: Element
  distance: number
}

/** Browsers do this when the keyboard opens, but not when the phone is turned, and not in every phone shell. */
function showFocusedText(tap: Tap | undefined) {
  const field = document.activeElement
  if (!field?.matches(TEXT_FIELDS)) return
  const area = scrollerAround(field)
  // A long text can be higher than the visible part, so its current line counts.
  if (area && field.clientHeight > area.clientHeight / 2 && tap?.field === field) {
    const line = field.getBoundingClientRect().top + tap.distance
    const foot = Number.parseFloat(getComputedStyle(area).scrollPaddingBottom) || 0
    const hidden = line + LINE + foot - area.getBoundingClientRect().bottom
    if (hidden > 0) area.scrollTop += hidden
    return
  }
  const node = getSelection()?.focusNode
  const line = node instanceof Element ? node : node?.parentElement
  const shown = line && field.contains(line) ? line : field
  shown.scrollIntoView({ block: 'nearest' })
}

/** In px, with some space below the text. */
const LINE = 24
