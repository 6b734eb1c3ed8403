/*
 * Shows whose calendar is open and lets the user change that in an overlay, next to a button for a
 * new appointment. The overlay starts with the list of people, and its add action puts the picker
 * on top. The picker writes each choice straight to the calendar view, from which the toolbar
 * reads the people again.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { UserResourcePicker } from '../../pickers/UserResourcePicker.tsx'
import { Avatar } from '../../ui/Avatar.tsx'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { AddIcon, ArrowBackIcon } from '../../ui/icons.tsx'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './CalendarMobileToolbar.module.css'
import { CalendarUserAvatar } from './CalendarUserAvatar.tsx'
import { CalendarUserList } from './CalendarUserList.tsx'
import { CalendarViewList } from './CalendarViewList.tsx'
import { useCalendar } from './calendarContext.ts'
import { PeopleActions } from './PeopleActions.tsx'
import people from './people.module.css'
import { useShownPeople } from './shownPeople.ts'

/** Over the lower edge of the calendar: whose it is, and a new appointment. */
export function CalendarMobileToolbar({ onCreate }: { onCreate?: () => void }) {
  const t = useT()
  // With three people, the first is shown as an avatar and the others as "+2". With nobody
  // selected, a placeholder keeps the button that opens the selection.
  const [first, ...others] = useShownPeople(useCalendar().view.userIds)
  const [isOpen, setIsOpen] = useState(false)
  // The overlay gets the same object until the texts change, not a new first view on each render.
  const initialView = useMemo(() => ({ view: <PeopleView />, breadcrumbTitle: t('CALENDAR.SHOWFOR') }), [t])
  const open = () => setIsOpen(true)
  return (
    <div className={css.toolbar}>
      <button type="button" className={css.person} aria-label={t('CALENDAR.SHOWFOR')} onClick={open}>
        {first ? (
          <CalendarUserAvatar userId={first.id} isResource={first.isResource} size="xl" />
        ) : (
          <Avatar placeholder size="xl" />
        )}
      </button>
      {others.length > 0 && (
        <button type="button" className={css.others} onClick={open}>
          +{others.length}
        </button>
      )}
      {onCreate && (
        <button type="button" className={css.add} aria-label={t('CALENDER.CREATE.APPOINTMENT')} onClick={onCreate}>
          <AddIcon size={24} />
        </button>
      )}
      <NavigationOverlay open={isOpen} close={() => setIsOpen(false)} initialView={initialView} />
    </div>
  )
}

function PeopleView() {
  // Going back from this first view closes the overlay, as there is nothing below it.
  const { go, close } = useHistoryStack()
  return (
    <div className={css.view}>
      <Head onBack={() => void close()}>
        <PeopleActions canSaveAgain onAdd={() => void go({ view: <PickerView /> })} />
      </Head>
      <div className={people.scroll}>
        <CalendarUserList />
        <CalendarViewList />
      </div>
    </div>
  )
}

function PickerView() {
  // Returns to the list of people and leaves the overlay open.
  const { goBack } = useHistoryStack()
  // Nothing has to be confirmed, so going back does not undo a choice.
  const { view, change } = useCalendar()
  return (
    <div className={css.view}>
      <Head onBack={() => void goBack()} />
      <UserResourcePicker autoFocus value={view.userIds} onChange={(userIds) => change({ userIds })} />
    </div>
  )
}

/**
 * Each view decides what going back means. The actions on the right are optional, and the picker
 * has none.
 */
function Head({ onBack, children }: { onBack: () => void; children?: ReactNode }) {
  const t = useT()
  return (
    <header className={css.head}>
      <IconButtonWithTooltip
        quiet
        size="large"
        icon={<ArrowBackIcon size={20} />}
        tooltip={t('LOGIN.MFA.BACK')}
        onClick={onBack}
      />
      <span />
      {children}
    </header>
  )
}
