import { Menu } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { PeopleFrame } from '../../pickers/people/PeopleFrame.tsx'
import button from '../../ui/buttons/button.module.css'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { MenuSelectButton } from '../../ui/buttons/MenuSelectButton.tsx'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { AddIcon, SettingsIcon } from '../../ui/look/icons.tsx'
import page from '../../ui/look/page.module.css'
import { TabRow } from '../../ui/look/TabRow.tsx'
import text from '../../ui/look/text.module.css'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { AppointmentScheduler } from './AppointmentScheduler.tsx'
import { AppointmentStateFilter } from './AppointmentStateFilter.tsx'
import { CalendarOptionsMenu } from './CalendarOptionsMenu.tsx'
import css from './CalendarPage.module.css'
import { CalendarPeople } from './CalendarPeople.tsx'
import { CalendarPeriod } from './CalendarPeriod.tsx'
import { CalendarSettingsPage } from './CalendarSettingsPage.tsx'
import { useCalendarAddress } from './calendarAddress.ts'
import { CalendarContext, useCalendar } from './calendarContext.ts'
import { selectedDay } from './shownDays.ts'
import { useCalendarSettingsSync } from './useCalendarSettingsSync.ts'
import { useNewAppointment } from './useNewAppointment.ts'
import { useGroupModeOptions, useRangeOptions } from './viewOptions.tsx'

/** The calendar of the whole team. */
export function CalendarPage() {
  const t = useT()
  useDocumentTitle(t('CALENDAR.TITLE'))
  // Waits for the settings, because the last view is stored there.
  return useCalendarSettingsSync().isReady ? <AddressedCalendar /> : <ComingPart />
}

function AddressedCalendar() {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const calendar = useCalendarAddress()
  const [isAgendaExpanded, setIsAgendaExpanded] = useState(false)
  return (
    <CalendarContext value={calendar}>
      <div className={`${page.page} ${css.page}`}>
        {isWide ? (
          <DeskHead isAgendaExpanded={isAgendaExpanded} />
        ) : (
          <header className={page.head}>
            <PageBackButton href="/more" />
            <div className={css.title}>
              <h1 className={text.caption}>{t('CALENDAR.TITLE')}</h1>
              <CalendarPeriod only="title" isAgendaExpanded={isAgendaExpanded} />
            </div>
            <PhoneMenu />
          </header>
        )}
        <CalendarPeople>
          <PeopleFrame
            sideFooter={<AppointmentStateFilter />}
            tools={<CalendarPeriod only="steps" isAgendaExpanded={isAgendaExpanded} />}
            createLabel={t('CALENDER.CREATE.APPOINTMENT')}
            onCreate={useNewAppointment(calendar.view.userIds, selectedDay(calendar.view))}
          >
            <AppointmentScheduler isAgendaExpanded={isAgendaExpanded} onExpandAgenda={setIsAgendaExpanded} />
          </PeopleFrame>
        </CalendarPeople>
      </div>
    </CalendarContext>
  )
}

function DeskHead({ isAgendaExpanded }: { isAgendaExpanded: boolean }) {
  const t = useT()
  const openOverlay = useOpenOverlay()
  const { view, change } = useCalendar()
  const create = useNewAppointment(view.focusedUserIds.length ? view.focusedUserIds : view.userIds, selectedDay(view))
  return (
    <header className={`${page.head} ${css.head}`}>
      <PageBackButton href="/more" />
      <h1 className={text.heading3}>{t('CALENDAR.TITLE')}</h1>
      <CalendarPeriod isAgendaExpanded={isAgendaExpanded} />
      <div className={css.actions}>
        <TabRow
          isSmall
          aria-label={t('CALENDAR.TIMERANGE.TITLE')}
          items={useRangeOptions()}
          value={view.range}
          onChange={(range) => change({ range })}
        />
        <MenuSelectButton
          label={t('CALENDAR.VIEWMODE.TITLE')}
          value={view.groupMode}
          options={useGroupModeOptions()}
          onChange={(groupMode) => change({ groupMode })}
        />
        <IconButtonWithTooltip
          quiet
          icon={<SettingsIcon size={20} />}
          tooltip={t('COMMON.SETTINGS')}
          aria-haspopup="dialog"
          onClick={() => openOverlay({ width: 'settings', view: <CalendarSettingsPage entryPoint="Calendar" /> })}
        />
        <Tooltip title={t(create ? 'CALENDER.CREATE.APPOINTMENT' : 'RIGHTS.MISSING')} activateForDisabled>
          <button type="button" className={`${button.primary} ${css.create}`} disabled={!create} onClick={create}>
            <AddIcon size={20} />
            {t('COMMON.NEW')}
          </button>
        </Tooltip>
      </div>
    </header>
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
        className={css.menu}
        close={() => setIsOpen(false)}
        initialView={initialView}
      />
    </>
  )
}
