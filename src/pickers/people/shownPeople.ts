import { createContext, type ReactNode, useMemo } from 'react'
import { type KnownUser, useUsersContext } from '../../data/users.tsx'
import { sortedByName } from '../../i18n/sorting.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { AvatarSize } from '../../ui/look/Avatar.tsx'

export interface ShownPerson {
  id: number
  /** People are called by their names, rooms and things by their short ones. */
  label: string
  isResource: boolean
  user: KnownUser
}

/** Whose appointments or absences a page shows, and how it is told to show those of others. */
export interface PeopleChoice {
  userIds: readonly number[]
  /** Only these are shown, unless there are none. */
  focusedUserIds: readonly number[]
  change: (changes: Partial<Pick<PeopleChoice, 'userIds' | 'focusedUserIds'>>) => void
  /** Leaves only the user himself. */
  clear: () => void
  /** Gives the choice a name; absent where none can be kept. */
  save?: () => void
  isSaved?: boolean
  /** The choices that have a name. */
  savedChoices?: ReactNode
  /** Rooms and things cannot be chosen. */
  hidesResources?: boolean
  renderAvatar: (person: ShownPerson, size?: AvatarSize) => ReactNode
}

/** The page keeps it: in its address, or in a setting. */
export const PeopleContext = createContext<PeopleChoice | null>(null)

export const usePeopleChoice = () => useRequired(PeopleContext, 'usePeopleChoice must be used below a <PeopleContext>')

/** The people with these ids, by name. */
export function useShownPeople(userIds: readonly number[]): readonly ShownPerson[] {
  const { usersById } = useUsersContext()
  return useMemo(
    () =>
      sortedByName(
        userIds.flatMap((id): ShownPerson[] => {
          const user = usersById.get(id)
          const isResource = user?.userKind === 'RESSOURCE'
          const label = (isResource && user.shortName) || user?.displayName
          return user ? [{ id, label: label ?? '', isResource, user }] : []
        }),
        ({ label }) => label,
      ),
    [userIds, usersById],
  )
}
