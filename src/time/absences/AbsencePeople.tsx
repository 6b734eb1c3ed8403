/*
 * Keeps the choice of people in two places: the chosen colleagues in a stored setting, the focused
 * ones in local state that is gone after unmounting. Both reach the pickers and the calendar
 * through one context value.
 */
import { type ReactNode, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { type PeopleChoice, PeopleContext } from '../../pickers/people/shownPeople.ts'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'

/** Provides the people whose absences are shown: the user, and the chosen colleagues if the user may see them. */
export function AbsencePeople({ isAlone, children }: { isAlone: boolean; children: ReactNode }) {
  const me = useUser()?.benutzerCode
  const { usersById } = useUsersContext()
  const { value: chosen, set } = useSetting(SettingsCatalogue.absencePeople())
  const [focused, focus] = useState<readonly number[]>([])
  const self = me ? [me] : []
  // Without a stored choice the user stands alone, but a stored empty list is kept and shows
  // nobody.
  const userIds = isAlone || !chosen ? self : chosen.map(({ id }) => id)

  const choose = (ids: readonly number[]) =>
    void set(ids.map((id) => ({ id, displayName: usersById.get(id)?.displayName })))
  const choice: PeopleChoice = {
    userIds,
    focusedUserIds: focused.filter((id) => userIds.includes(id)),
    change: (changes) => {
      if (changes.userIds) choose(changes.userIds)
      if (changes.focusedUserIds) focus(changes.focusedUserIds)
    },
    clear: () => {
      // Clearing has two stages: for user 1, the list [1, 5] becomes [1], and clearing again
      // leaves []. An empty list also passes `every` and stays empty.
      const isCleared = userIds.every((id) => id === me)
      choose(isCleared ? [] : self)
      focus([])
    },
    hidesResources: true,
    renderAvatar: ({ id }, size) => <UserAvatar userId={id} size={size} />,
  }
  return <PeopleContext value={choice}>{children}</PeopleContext>
}
