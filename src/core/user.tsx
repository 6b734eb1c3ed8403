import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { distinctUntilChanged, map } from 'rxjs'
import { isEqual } from '../lib/equal.ts'
import { type SessionUser, useDatabase } from './database.ts'

export type { SessionTenant, SessionUser } from './database.ts'

const UserContext = createContext<SessionUser | null>(null)

/** The signed-in user, or null. He is the same in every tab. */
export const useUser = () => use(UserContext)

/** Shows its children as soon as it is known whether somebody is signed in. */
export function UserProvider({ children }: { children: ReactNode }) {
  const db = useDatabase()
  const [user, setUser] = useState<SessionUser | null>()
  useEffect(() => {
    const stored = db.local$('usermeta').pipe(
      map((document) => (document?.user?.mandanten ? document.user : null)),
      // The document holds more than the user; every screen hangs on his identity.
      distinctUntilChanged<SessionUser | null>(isEqual),
    )
    const following = stored.subscribe(setUser)
    return () => following.unsubscribe()
  }, [db])
  return user !== undefined && <UserContext value={user}>{children}</UserContext>
}
