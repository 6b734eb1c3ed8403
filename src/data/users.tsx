import { createContext, type ReactNode, use, useMemo } from 'react'
import type { UserKind } from './enums.ts'
import { useDataProvider } from './useDataProvider.ts'

export interface KnownUser {
  id: number
  firstName: string
  lastName: string
  displayName: string
  shortName?: string | null
  avatarUrl?: string | null
  hasLeft: boolean
  userKind?: UserKind
}
interface Users {
  /** All colleagues by name, without accounts of programs. */
  users: KnownUser[]
  /** All users that records can refer to, including former ones. */
  usersById: ReadonlyMap<number, KnownUser>
  /** The users have not loaded yet. */
  pending: boolean
}
export const UsersContext = createContext<Users>({ users: [], usersById: new Map(), pending: false })

/** Loads all users once, so that names, avatars and mentions need no requests of their own. */
export function UsersContextProvider({ children }: { children: ReactNode }) {
  const { data, pending } = useDataProvider(
    {
      entity: 'user',
      data: {
        id: null,
        firstName: null,
        lastName: null,
        displayName: null,
        shortName: null,
        avatarUrl: null,
        hasLeft: null,
        userKind: null,
      },
      sort: [{ field: 'displayName', direction: 'ASCENDING' }],
    },
    99999,
  )
  const value = useMemo(() => {
    const known = data.filter((user) => user !== null)
    return {
      users: known.filter(({ userKind }) => userKind === 'BENUTZER'),
      usersById: new Map(known.map((user) => [Number(user.id), user])),
      pending,
    }
  }, [data, pending])
  return <UsersContext value={value}>{children}</UsersContext>
}

export const useUsersContext = () => use(UsersContext)
