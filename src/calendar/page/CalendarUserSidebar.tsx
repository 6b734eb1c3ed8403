import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { UserResourcePicker } from '../../pickers/UserResourcePicker.tsx'
import { BareDialog } from '../../ui/Dialog.tsx'
import { CalendarUserList } from './CalendarUserList.tsx'
import { CalendarViewList } from './CalendarViewList.tsx'
import { useCalendar } from './calendarContext.ts'
import { PeopleActions } from './PeopleActions.tsx'
import css from './people.module.css'
import { useSavedViews } from './savedViews.ts'

/** Whose appointments are shown, beside the calendar. */
export function CalendarUserSidebar() {
  const t = useT()
  const { view, change } = useCalendar()
  const { views } = useSavedViews()
  const [isAdding, setIsAdding] = useState(false)
  return (
    <aside className={css.side} aria-label={t('CALENDAR.SHOWFOR')}>
      <div className={css.actions}>
        <PeopleActions onAdd={() => setIsAdding(true)} />
      </div>
      <div className={css.scroll}>
        <CalendarUserList />
      </div>
      {views.length > 0 && (
        <div className={css.saved}>
          <CalendarViewList />
        </div>
      )}
      <BareDialog open={isAdding} aria-label={t('USER_PICKER.ADD_USER')} onClose={() => setIsAdding(false)}>
        <div className={css.picker}>
          <UserResourcePicker autoFocus value={view.userIds} onChange={(userIds) => change({ userIds })} />
        </div>
      </BareDialog>
    </aside>
  )
}
