import type { ReactNode } from 'react'
import { useUser } from '../../core/user.tsx'
import { type PeopleChoice, PeopleContext } from '../../pickers/people/shownPeople.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { CalendarUserAvatar } from './CalendarUserAvatar.tsx'
import { CalendarViewList } from './CalendarViewList.tsx'
import { useCalendar } from './calendarContext.ts'
import { useColorsByUser } from './calendarSettings.ts'
import { SaveCalendarViewDialog } from './SaveCalendarViewDialog.tsx'
import { useSavedViews } from './savedViews.ts'

/** Lets the lists of users below it show and change whose appointments are visible. */
export function CalendarPeople({ children }: { children: ReactNode }) {
  const me = useUser()?.benutzerCode
  const { view, change } = useCalendar()
  const isByUser = useColorsByUser()
  const { views, active, create } = useSavedViews()
  const { open, close } = useDialogs()
  const choice: PeopleChoice = {
    userIds: view.userIds,
    focusedUserIds: view.focusedUserIds,
    change,
    clear: () => change({ userIds: me ? [me] : [], focusedUserIds: [] }),
    save: () => {
      const { id } = open(SaveCalendarViewDialog, {
        options: views.map(({ name }) => name),
        onClose: () => close(id),
        onConfirm: (name: string) => {
          close(id)
          void create(name)
        },
      })
    },
    isSaved: !!active,
    renderSaved: views.length > 0 ? (onChosen) => <CalendarViewList onChosen={onChosen} /> : undefined,
    renderAvatar: ({ id, isResource }, size) => (
      // Small avatars need the border to show the colour of the user.
      <CalendarUserAvatar userId={id} isResource={isResource} size={size} withBorder={isByUser && !size} />
    ),
  }
  return <PeopleContext value={choice}>{children}</PeopleContext>
}
