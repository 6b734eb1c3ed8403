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
  /** The colleagues, by name; accounts of programs are none. */
  users: KnownUser[]
  /** Everybody who was ever written into a record. */
  usersById: ReadonlyMap<number, KnownUser>
  /** The server has not yet said who there is. */
  pending: boolean
}
export const UsersContext = createContext<Users>({ users: [], usersById: new Map(), pending: false })

/** Loads all users once for the whole application, so that no name, avatar or mention asks for itself. */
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
    false,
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
