import { type ReactNode, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { type PeopleChoice, PeopleContext } from '../../pickers/people/shownPeople.ts'
import { UserAvatar } from '../../ui/UserAvatar.tsx'

/** Whose absences are shown: the user's own, and those of the colleagues he has chosen if he may see them. */
export function AbsencePeople({ isAlone, children }: { isAlone: boolean; children: ReactNode }) {
  const me = useUser()?.benutzerCode
  const { usersById } = useUsersContext()
  const { value: chosen, set } = useSetting(SettingsCatalogue.absencePeople())
  const [focusedUserIds, setFocusedUserIds] = useState<readonly number[]>([])
  const self = me ? [me] : []
  const userIds = isAlone || !chosen ? self : chosen.map(({ id }) => id)

  const change: PeopleChoice['change'] = ({ userIds: next, focusedUserIds: focus }) => {
    if (next) void set(next.map((id) => ({ id, displayName: usersById.get(id)?.displayName })))
    if (focus ?? next) setFocusedUserIds((focus ?? focusedUserIds).filter((id) => (next ?? userIds).includes(id)))
  }
  const choice: PeopleChoice = {
    userIds,
    focusedUserIds,
    change,
    clear: () => {
      const isCleared = userIds.length === self.length && userIds.every((id) => id === me)
      change({ userIds: isCleared || !userIds.length ? [] : self, focusedUserIds: [] })
    },
    hidesResources: true,
    renderAvatar: ({ id }, size) => <UserAvatar userId={id} size={size} />,
  }
  return <PeopleContext value={choice}>{children}</PeopleContext>
}
