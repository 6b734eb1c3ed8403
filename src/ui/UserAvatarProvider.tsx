import { createContext, type ReactNode, use, useMemo } from 'react'
import { useDataProvider } from '../data/useDataProvider.ts'

export interface UserAvatarEntry {
  shade: string
  fontColor: 'text01' | 'textInverse'
  avatarUrl?: string | null
  shortName: string
  displayName: string
}

type Register = ReadonlyMap<number, UserAvatarEntry>
const UserAvatarContext = createContext<Register>(new Map())

/** How every user is shown, by id. */
export const useUserAvatars = () => use(UserAvatarContext)

/** Loads all users once for the whole application: a list with hundreds of avatars asks for nothing. */
export function UserAvatarProvider({ children }: { children: ReactNode }) {
  const { data } = useDataProvider(
    {
      entity: 'user',
      data: { id: null, shortName: null, firstName: null, lastName: null, displayName: null, avatarUrl: null },
      sort: [{ field: 'id', direction: 'ASCENDING' }],
    },
    false,
    99999,
  )
  const register = useMemo(
    () => new Map(data.flatMap((user) => (user ? [[Number(user.id), entryOf(user)] as const] : []))),
    [data],
  )
  return <UserAvatarContext value={register}>{children}</UserAvatarContext>
}

interface User {
  id?: unknown
  shortName?: string | null
  firstName?: string | null
  lastName?: string | null
  displayName?: string | null
  avatarUrl?: string | null
}

/** The shades on which dark initials cannot be read. */
const DEEP_SHADES = [2, 6, 8]

function entryOf({ id, shortName, firstName, lastName, displayName, avatarUrl }: User): UserAvatarEntry {
  const shade = (Number(id) % 9) + 1
  return {
    shade: `userShade${shade}`,
    fontColor: DEEP_SHADES.includes(shade) ? 'textInverse' : 'text01',
    avatarUrl,
    shortName: shortName?.trim() ? shortName : `${firstName?.[0] ?? ''}${lastName?.[0] ?? ''}`,
    displayName: displayName ?? '',
  }
}
