import { createContext, type ReactNode, useMemo } from 'react'
import { type KnownUser, useUsersContext } from '../../data/users.tsx'
import { sortedByName } from '../../i18n/sorting.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { AvatarSize } from '../../ui/look/Avatar.tsx'

export interface ShownPerson {
  id: number
  /** The full name of people, or the short name of resources. */
  label: string
  isResource: boolean
  user: KnownUser
}

/** The people whose appointments or absences a page shows, and functions to change them. */
export interface PeopleChoice {
  userIds: readonly number[]
  /** If not empty, only these people are shown. */
  focusedUserIds: readonly number[]
  change: (changes: Partial<Pick<PeopleChoice, 'userIds' | 'focusedUserIds'>>) => void
  /** Resets the choice to the user. */
  clear: () => void
  /** Saves the choice under a name; undefined if the page cannot save choices. */
  save?: () => void
  isSaved?: boolean
  /** Renders the list of saved choices. `onChosen` is called after the user has chosen one. */
  renderSaved?: (onChosen?: () => void) => ReactNode
  /** Set if rooms and equipment cannot be chosen. */
  hidesResources?: boolean
  renderAvatar: (person: ShownPerson, size?: AvatarSize) => ReactNode
}

/** Provided by the page, which stores the choice in its address or in a setting. */
export const PeopleContext = createContext<PeopleChoice | null>(null)

export const usePeopleChoice = () => useRequired(PeopleContext, 'usePeopleChoice must be used below a <PeopleContext>')

/** The people with these ids, sorted by name, then the resources. */
export function useShownPeople(userIds: readonly number[]): readonly ShownPerson[] {
  const { usersById } = useUsersContext()
  return useMemo(() => {
    const shown = userIds.flatMap((id): ShownPerson[] => {
      const user = usersById.get(id)
      const isResource = user?.userKind === 'RESSOURCE'
      const label = (isResource && user.shortName) || user?.displayName
      return user ? [{ id, label: label ?? '', isResource, user }] : []
    })
    const sorted = sortedByName(shown, ({ label }) => label)
    return [...sorted.filter(({ isResource }) => !isResource), ...sorted.filter(({ isResource }) => isResource)]
  }, [userIds, usersById])
}
