import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { concat, concatMap, delay, distinctUntilChanged, of } from 'rxjs'
import { isEqual } from '../lib/equal.ts'
import { isSameUser, type LocalDocuments, type SessionUser, useDatabase } from './database.ts'

export type { SessionUser } from './database.ts'

interface Session {
  user: SessionUser | null
  /** The server has ended the session; the page stays until the user has signed in again. */
  isEnded: boolean
}
const NOBODY: Session = { user: null, isEnded: false }
/** For a moment, so that whoever signs in after somebody else finds nothing of him. */
const CHANGE_OF_USER: Session = { user: null, isEnded: true }

const SessionContext = createContext(NOBODY)

/** The signed-in user, or null. He is the same in every tab. */
export const useUser = () => use(SessionContext).user

/** Whether the page is only kept for what has been typed into it; without a user, that it is to be left. */
export const useIsSessionEnded = () => use(SessionContext).isEnded

interface Props {
  /** Whether something would be lost with this page. */
  hasUnsavedChanges?: () => boolean
  children: ReactNode
}

/** Shows its children as soon as it is known whether somebody is signed in. */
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
      // The document holds more than the user; every screen hangs on his identity.
      distinctUntilChanged<Session>(isEqual),
    )
    const following = sessions.subscribe((next) => {
      // Drawn at once, or React would take both changes for one and keep the page of the last user.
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
  { user, isRefused, isAccident }: LocalDocuments['usermeta'] = {},
  hasUnsavedChanges: () => boolean,
): Session {
  if (user?.mandanten) return { user, isEnded: false }
  const stays = last.isEnded || isAccident || hasUnsavedChanges()
  return isRefused && last.user && stays ? { user: last.user, isEnded: true } : NOBODY
}
