import { createContext, type ReactNode, use, useMemo } from 'react'
import { useDataProvider } from './useDataProvider.ts'

export interface KnownUser {
  id: number
  firstName: string
  lastName: string
  displayName: string
  hasLeft: boolean
}
interface Users {
  users: KnownUser[]
  usersById: ReadonlyMap<number, KnownUser>
}
export const UsersContext = createContext<Users>({ users: [], usersById: new Map() })

/** Loads all colleagues once, so that no name, avatar or mention asks for itself. */
export function UsersContextProvider({ children }: { children: ReactNode }) {
  const { data } = useDataProvider(
    {
      operationName: 'GetAllUsersForMentions',
      entity: 'user',
      data: { id: null, firstName: null, lastName: null, displayName: null, hasLeft: null },
      filter: [{ userKind: { $eq: 'BENUTZER' } }],
      sort: [{ field: 'displayName', direction: 'ASCENDING' }],
    },
    false,
    9999,
  )
  const value = useMemo(() => {
    const users = data.filter((user) => user !== null)
    return { users, usersById: new Map(users.map((user) => [user.id, user])) }
  }, [data])
  return <UsersContext value={value}>{children}</UsersContext>
}

export const useUsersContext = () => use(UsersContext)
