import { useMemo } from 'react'
import { type KnownUser, useUsersContext } from '../../data/users.tsx'

export interface ShownPerson {
  id: number
  /** People are called by their names, rooms and things by their short ones. */
  label: string
  isResource: boolean
  user: KnownUser
}

/** Who is shown in the calendar, by name. */
export function useShownPeople(userIds: readonly number[]): readonly ShownPerson[] {
  const { usersById } = useUsersContext()
  return useMemo(
    () =>
      userIds
        .flatMap((id): ShownPerson[] => {
          const user = usersById.get(id)
          const isResource = user?.userKind === 'RESSOURCE'
          const label = (isResource && user.shortName) || user?.displayName
          return user ? [{ id, label: label ?? '', isResource, user }] : []
        })
        .toSorted((one, other) => one.label.localeCompare(other.label)),
    [userIds, usersById],
  )
}
