import { Menu } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import { AddIcon, SettingsIcon } from '../../ui/look/icons.tsx'
import page from '../../ui/look/page.module.css'
import text from '../../ui/look/text.module.css'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { CenteredLoader } from '../../ui/waiting/CenteredLoader.tsx'
import { Calendar } from './Calendar.tsx'
import { CalendarOptionsMenu } from './CalendarOptionsMenu.tsx'
import css from './CalendarPage.module.css'
import { CalendarSettingsPage } from './CalendarSettingsPage.tsx'
import { useCalendarAddress } from './calendarAddress.ts'
import { CalendarContext, useCalendar } from './calendarContext.ts'
import { useCalendarSettingsSync } from './useCalendarSettingsSync.ts'
import { useNewAppointment } from './useNewAppointment.ts'

/** The calendar of the whole team. */
export function CalendarPage() {
  const t = useT()
  useDocumentTitle(t('CALENDAR.TITLE'))
  // Waits for the settings, because the last view is stored there.
  return useCalendarSettingsSync().isReady ? <AddressedCalendar /> : <CenteredLoader />
}

function AddressedCalendar() {
  return (
    <CalendarContext value={useCalendarAddress()}>
      <div className={page.page}>
        <CalendarPageHeader />
        <Calendar />
      </div>
    </CalendarContext>
  )
}

function CalendarPageHeader() {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  return (
    <header className={page.head}>
      <PageBackButton href="/more" />
      <h1 className={text.heading3}>{t('CALENDAR.TITLE')}</h1>
      <div className={css.actions}>{isWide ? <WideActions /> : <PhoneMenu />}</div>
    </header>
  )
}

function WideActions() {
  const t = useT()
  const openOverlay = useOpenOverlay()
  const { userIds, focusedUserIds } = useCalendar().view
  const create = useNewAppointment(focusedUserIds.length ? focusedUserIds : userIds)
  return (
    <>
      <IconButtonWithTooltip
        icon={<AddIcon size={20} />}
        tooltip={t('CALENDER.CREATE.APPOINTMENT')}
        disabled={!create}
        disableReason={t('RIGHTS.MISSING')}
        onClick={create}
      />
      <IconButtonWithTooltip
        icon={<SettingsIcon size={20} />}
        tooltip={t('COMMON.SETTINGS')}
        aria-haspopup="dialog"
        onClick={() => openOverlay({ width: 'settings', view: <CalendarSettingsPage entryPoint="Calendar" /> })}
      />
    </>
  )
}

function PhoneMenu() {
  const t = useT()
  const [isOpen, setIsOpen] = useState(false)
  const initialView = useMemo(() => ({ title: t('COMMON.CALENDAR'), view: <CalendarOptionsMenu /> }), [t])
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        icon={<Menu size={20} />}
        tooltip={t('MASK.OPTIONS')}
        aria-haspopup="dialog"
        onClick={() => setIsOpen(true)}
      />
      <NavigationOverlay
        open={isOpen}
        withBreadcrumbs
        classes={{ wrapper: css.menu }}
        close={() => setIsOpen(false)}
        initialView={initialView}
      />
    </>
  )
}
