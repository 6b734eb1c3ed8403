import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { concat, concatMap, delay, distinctUntilChanged, of } from 'rxjs'
import { isEqual } from '../lib/equal.ts'
import { wayToPage } from '../lib/wayToPage.ts'
import { type Identity, isSameUser, type LocalDocuments, type SessionUser, useDatabase } from './database.ts'

export type { SessionUser } from './database.ts'

interface Session {
  user: SessionUser | null
  /** The server has ended the session. The page stays open until the user signs in again. */
  isEnded: boolean
  /** The last user has signed out, so the next one must not get their page. */
  hasSignedOut?: boolean
  /** The server has ended the session of the last user. Only they return to their page. */
  endedUser?: Identity
}
const NOBODY: Session = { user: null, isEnded: false }
/** Shown for a moment between two users, so that the page of the first is removed. */
const CHANGE_OF_USER: Session = { user: null, isEnded: true }

const SessionContext = createContext(NOBODY)

/** The signed-in user, or null. It is the same in every tab. */
export const useUser = () => use(SessionContext).user

/** Whether the session has ended and the page only stays open to keep unsaved changes. */
export const useIsSessionEnded = () => use(SessionContext).isEnded

/** Whether the user of this page has signed out. False if the server has ended the session. */
export const useHasSignedOut = () => !!use(SessionContext).hasSignedOut

/** The last user of this page, if the server has ended their session. */
export const useEndedUser = () => use(SessionContext).endedUser

interface Props {
  /** Whether closing the page would lose changes. */
  hasUnsavedChanges?: () => boolean
  children: ReactNode
}

/** Shows its children as soon as it is known whether a user is signed in. */
export function UserProvider({ hasUnsavedChanges = no, children }: Props) {
  const db = useDatabase()
  const [session, setSession] = useState<Session>()
  useEffect(() => {
    let last = NOBODY
    const sessions = db.local$('usermeta').pipe(
      concatMap((document) => {
        const { user } = last
        last = sessionAfter(last, document, hasUnsavedChanges)
        const next = of(last)
        return user && last.user && !isSameUser(user, last.user)
          ? concat(of(CHANGE_OF_USER), next.pipe(delay(0)))
          : next
      }),
      // The document contains more than the user, and every screen is redrawn when the user object changes.
      distinctUntilChanged<Session>(isEqual),
    )
    const following = sessions.subscribe((next) => {
      // Rendered synchronously: otherwise React would combine both changes and keep the page of the last user.
      if (next === CHANGE_OF_USER) flushSync(() => setSession(next))
      else setSession(next)
    })
    return () => following.unsubscribe()
  }, [db, hasUnsavedChanges])
  return session && <SessionContext value={session}>{children}</SessionContext>
}

const no = () => false

function sessionAfter(
  last: Session,
  { user, hasSignedOut, isRefused, endedUser, isAccident }: LocalDocuments['usermeta'] = {},
  hasUnsavedChanges: () => boolean,
): Session {
  if (user?.mandanten) return { user, isEnded: false }
  const stays = last.isEnded || isAccident || hasUnsavedChanges()
  if (isRefused && last.user && stays) return { user: last.user, isEnded: true }
  // A link that opens a new page does not belong to the last user.
  const isOldPage = (hasSignedOut || isRefused) && ['reload', 'back_forward'].includes(wayToPage())
  if (!(last.user || last.hasSignedOut || last.endedUser || isOldPage)) return NOBODY
  return isRefused ? { ...NOBODY, endedUser } : { ...NOBODY, hasSignedOut: true }
}
