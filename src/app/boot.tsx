import { createRoot, type Root } from 'react-dom/client'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { DatabaseProvider, ensureUserMetaDoc, type LocalDatabase, openDatabase } from '../core/database.ts'
import { startErrorReporting } from '../core/errorReporting.ts'
import { sendEarly } from '../core/pageStart.ts'
import { preferredLanguage, setLanguage, t } from '../i18n/texts.ts'
import { TEXT_FIELDS } from '../lib/dom.ts'
import { shortId } from '../lib/text.ts'
import { wayToPage } from '../lib/wayToPage.ts'
import { FailureScreen } from '../ui/crash/FailureScreen.tsx'
import { startTypingAhead } from '../ui/screens/useTypedAhead.ts'
import { isMissingCode, isPageStyled, mayReload, reloadForNewCode } from '../ui/waiting/missingCode.ts'
import { AppRoot, AuthenticatedShell, LoginPage } from './AppRoot.tsx'
import { installDeveloperSwitch } from './developerSwitch.ts'
import { Nest } from './Nest.tsx'
import { fitIntoPhone } from './phone.ts'
import { bootProviders } from './providers.tsx'

export async function bootApplication() {
  const root = createRoot(document.getElementById('root')!)
  try {
    installDeveloperSwitch()
    startErrorReporting()
    keepLastAddress()
    keepEarlyKeys()
    undoOnlyInFields()
    focusClickedControls()
    keepFocusWhileScrolling()
    await pageIsStyled()
    // Addresses with a tenant belong to signed-in users, so their page loads while the database opens.
    if (location.pathname.startsWith('/t-')) void loadFirstScreen()
    const [db] = await Promise.all([openLocalDatabase(), setLanguage(preferredLanguage())])
    renderApplication(root, db)
  } catch (error) {
    if (isMissingCode(error)) {
      if (mayReload()) await reloadForNewCode()
      if (!navigator.onLine) return addEventListener('online', () => location.reload())
    }
    console.error('The application cannot start.', error)
    // The loading screen of the host page has its own styles and offers to reload, too.
    if (!isPageStyled()) return
    // The language cannot be stored without the database, but its texts can be loaded.
    await setLanguage(navigator.language.startsWith('de') ? 'de' : 'en').catch(() => {})
    root.render(<FailureScreen title={t(error instanceof DOMException ? 'APP_CRASH_NO_STORAGE' : 'APP_CRASH_ALERT')} />)
  }
}

/** Rejects if a style sheet of the host page is missing. The caller then reloads the page, which requests it again. */
async function pageIsStyled() {
  // Some browsers start the script while the style sheet is still loading.
  if (!isPageStyled() && document.readyState !== 'complete')
    await new Promise((resolve) => addEventListener('load', resolve, { once: true }))
  if (!isPageStyled()) throw new Error('Unable to preload CSS for the host page')
}

/**
 * When reloading, browsers ignore changes of the address made while the page unloads, such as a filter just typed. So
 * the last address is stored and restored.
 */
function keepLastAddress() {
  const name = 'lastAddress'
  const last = sessionStorage.getItem(name)
  if (wayToPage() === 'reload' && last?.startsWith(location.origin + location.pathname))
    history.replaceState(history.state, '', last)
  sessionStorage.removeItem(name)
  addEventListener('pagehide', () => sessionStorage.setItem(name, location.href))
}

/** The host page has kept the keys that were pressed before this script had loaded. A new form receives them. */
function keepEarlyKeys() {
  const { earlyKeys } = window as { earlyKeys?: KeyboardEvent[] }
  window.onkeydown = null
  if (location.pathname.endsWith('/new')) startTypingAhead(earlyKeys)
}

/**
 * With the focus on a button, such as a chosen customer, Ctrl+Z would change the text that was typed before in another
 * field.
 */
function undoOnlyInFields() {
  const keep = (event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, target } = event
    const isInField = target instanceof Element && !!target.closest(TEXT_FIELDS)
    if ((ctrlKey || metaKey) && /^[yz]$/i.test(key) && !isInField) event.preventDefault()
  }
  // Dialogs do not pass keys on to the page.
  addEventListener('keydown', keep, true)
}

/**
 * Safari gives the focus to a clicked button, link or check box only if its `tabindex` is set. Otherwise an element around
 * it receives the focus, and what the user types next can be lost.
 */
function focusClickedControls() {
  const prepare = ({ target }: Event) => {
    const clicked = target instanceof Element ? target.closest('button, a[href], input, label') : null
    const control = clicked instanceof HTMLLabelElement ? clicked.control : clicked
    if (!(control instanceof HTMLElement) || control.hasAttribute('tabindex')) return
    // A link in an editor is stored with the text.
    if (!control.closest('[contenteditable]')) control.tabIndex = 0
  }
  addEventListener('pointerdown', prepare, true)
}

/**
 * Pressing a scroll bar would take the focus from the text that the user is writing, and close an open row of positions.
 * What they type next would be lost.
 */
function keepFocusWhileScrolling() {
  const keep = (event: MouseEvent) => {
    const { target, offsetX, offsetY } = event
    if (!(target instanceof HTMLElement) || target.matches(TEXT_FIELDS)) return
    const isScroller = /auto|scroll/.test(getComputedStyle(target).overflow)
    const isBesideContent = offsetX >= target.clientWidth || offsetY >= target.clientHeight
    if (!isScroller || !isBesideContent || !document.activeElement?.matches(TEXT_FIELDS)) return
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('mousedown', keep, true)
}

async function openLocalDatabase() {
  const db = await openDatabase()
  const usermeta = await db.getLocal('usermeta')
  if (!usermeta) await ensureUserMetaDoc(db)
  if (usermeta?.user) sendEarly(usermeta.user)
  await (usermeta?.user ? loadFirstScreen() : LoginPage.preload())
  return db
}

/** Loads the frame, then the page at this address. If code is missing, only the part that needs it shows a message. */
async function loadFirstScreen() {
  await AuthenticatedShell.preload()
  const frame = await import('./AuthenticatedShell.tsx').catch(() => undefined)
  // If the page is slow to load, the frame appears without it, and the user can open another one.
  await Promise.race([frame?.loadFirstPage(), new Promise((resolve) => setTimeout(resolve, PATIENCE))])
}

/** In ms. */
const PATIENCE = 1000

/**
 * The router gives every entry of the history a key, except the first one of a visit. Pages store what the user
 * left there under this key.
 */
function nameFirstEntry() {
  const { state } = history
  if (!state?.key) history.replaceState({ ...state, key: shortId() }, '')
}

function renderApplication(root: Root, db: LocalDatabase) {
  nameFirstEntry()
  // One route for all paths, because the screens match paths themselves and can block a step back.
  const router = createBrowserRouter([
    {
      path: '*',
      element: (
        <Nest providers={bootProviders}>
          <AppRoot />
        </Nest>
      ),
      errorElement: <FailureScreen title={t('APP_CRASH_ALERT')} />,
    },
  ])
  root.render(
    <DatabaseProvider value={db}>
      <RouterProvider router={router} />
    </DatabaseProvider>,
  )
  fitIntoPhone().catch(console.error)
}
