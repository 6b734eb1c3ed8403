import { LayoutTemplate } from 'lucide-react'
import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { permissionRules } from '../../data/permissions.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { AddButton } from '../../ui/buttons/AddButton.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { DateInput } from '../../ui/fields/DateInput.tsx'
import { pastDateSections } from '../../ui/fields/dateSections.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { AddIcon, SettingsIcon } from '../../ui/look/icons.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import text from '../../ui/look/text.module.css'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import type { usePersonField } from '../PersonField.tsx'
import panel from '../panel.module.css'
import { type DayItem, dayItems, presetsOf } from './dayItems.ts'
import css from './ProjectTimeDayCalendar.module.css'
import { ProjectTimeList } from './ProjectTimeList.tsx'
import { ProjectTimeline } from './ProjectTimeline.tsx'
import { useTimeTrackingDay } from './projectTimeDay.ts'
import type { Person } from './projectTimeFields.ts'
import { ProjectTimeSettingsPage } from './settings/ProjectTimeSettingsPage.tsx'
import { isBooked, useDayAppointments, useHiddenSuggestions } from './suggestions.ts'
import { useMayBookForOthers } from './useBookForSeveral.ts'
import type { OpenTimeEntry } from './useOpenTimeEntry.ts'

interface Props {
  /** An ISO date, such as 2026-12-23. */
  day: string
  onDayChange: (day: string) => void
  person: Person
  personField: Omit<ReturnType<typeof usePersonField>, 'settle'>
  openEntry: OpenTimeEntry
  /** Undefined while the templates are beside the day. */
  onOpenTemplates?: () => void
}

/** The booked hours of a person on a day, and appointments that can be booked. */
export function ProjectTimeDayCalendar({
  day,
  onDayChange,
  person,
  personField: { field, isComing },
  openEntry,
  onOpenTemplates,
}: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const mayBookForOthers = useMayBookForOthers()
  const user = useUser()
  const mayAdd = mayBookForOthers || (!!user && permissionRules.canUseCostTracking(user))
  const { entries, minutes, failed, refetch, ...answer } = useTimeTrackingDay(day, person.id)
  const isKnown = answer.isKnown && !isComing
  const pending = answer.pending || isComing
  const appointments = useDayAppointments(day, person.id)
  const { value: showsAppointments } = useSetting(SettingsCatalogue.showTimeTrackingSuggestions())
  const { isHidden, hide, showAgain } = useHiddenSuggestions(day)
  const { value: isForAll } = useSetting(SettingsCatalogue.createTimeTrackingForOthers())
  const { value: mode } = useSetting(SettingsCatalogue.projectTimeDisplayMode())
  const openOverlay = useOpenOverlay()

  const items = useMemo(() => {
    const offered = showsAppointments
      ? appointments.filter((one) => !isHidden(one.id) && !isBooked(one, day, entries))
      : []
    return isKnown ? dayItems(day, entries, offered) : []
  }, [day, entries, appointments, showsAppointments, isHidden, isKnown])

  const open = (item: DayItem) => {
    const { entryId, appointment } = item
    if (!appointment) return openEntry({ id: entryId })
    const attendees = appointment.appointmentAttendeeList.flatMap(({ user }) => (user?.id ? [user] : []))
    openEntry({
      presets: { ...presetsOf(item), ...(mayBookForOthers && isForAll && attendees.length && { users: attendees }) },
      onSaved: ({ id }) => hide(appointment.id, id),
    })
  }
  const add = {
    tooltip: t('COMMON.ADD', { name: t('COMMON.PROJECTTIME') }),
    disabled: !mayAdd,
    disableReason: t('RIGHTS.MISSING'),
    onClick: () => openEntry({ params: { day } }),
  }

  const draw = (start: DateTime, end: DateTime, isAmount: boolean) =>
    openEntry({
      presets: isAmount
        ? { timeTrackingKind: 'ANZAHL', date: day }
        : {
            timeTrackingKind: 'VON_BIS',
            startDateTime: start.toISO(),
            endDateTime: end.toISO(),
            amount: end.diff(start).as('hours'),
          },
    })

  const view = <DisplayMode hasAppointments={appointments.length > 0} onShowAppointments={showAgain} />
  const actions = (
    <div className={css.actions}>
      {onOpenTemplates && isWide && (
        <BaseActionButton
          icon={<LayoutTemplate size={20} aria-hidden />}
          title={t('COMMON.TIMETRACKING.TEMPLATE_plural')}
          onClick={onOpenTemplates}
        />
      )}
      {onOpenTemplates && !isWide && (
        <IconButtonWithTooltip
          size="large"
          icon={<LayoutTemplate size={20} aria-hidden />}
          tooltip={t('COMMON.TIMETRACKING.TEMPLATE_plural')}
          onClick={onOpenTemplates}
        />
      )}
      {isWide && <IconButtonWithTooltip quiet {...add} icon={<AddIcon size={20} />} />}
      <IconButtonWithTooltip
        quiet
        size={isWide ? undefined : 'large'}
        icon={<SettingsIcon size={20} />}
        tooltip={t('COMMON.SETTINGS')}
        aria-haspopup="dialog"
        onClick={() =>
          openOverlay({ width: 'settings', view: <ProjectTimeSettingsPage entryPoint="ProjectTimeMask" /> })
        }
      />
      {!isWide && <AddButton isShort size="large" {...add} aria-label={add.tooltip} />}
    </div>
  )

  return (
    <section
      className={`${panel.panel} ${css.panel}`}
      data-mode={mode}
      aria-busy={pending && !isKnown}
      aria-label={t('COMMON.TRACKED_PROJECT_TIME')}
    >
      {pending && <LoadingLine className={css.loading} />}
      <header className={panel.head}>
        {isWide && <h2 className={text.heading4}>{t('COMMON.TRACKED_PROJECT_TIME')}</h2>}
        {isWide ? actions : view}
      </header>
      <div className={css.fields}>
        <DateInput
          format={pastDateSections}
          label={t('COMMON.DAY')}
          value={DateTime.fromISO(day).toFormat('dd.MM.yyyy')}
          onChange={({ target }) => onDayChange(DateTime.fromFormat(target.value, 'dd.MM.yyyy').toISODate()!)}
        />
        {mayBookForOthers && field}
      </div>
      <div className={css.day}>
        {failed && !isKnown ? (
          <FailedAlert onTryAgain={refetch} />
        ) : mode === 'timeline' ? (
          <ProjectTimeline day={day} items={items} onOpen={open} onHide={hide} onDraw={mayAdd ? draw : undefined} />
        ) : (
          <ProjectTimeList items={items} onOpen={open} onHide={hide}>
            {pending && !isKnown && <ComingLines />}
            {/* Only shown when the entries are loaded, because they would move the button away from the pointer. */}
            {isWide && isKnown && (
              <Tooltip title={add.disabled ? add.disableReason : undefined} activateForDisabled>
                <BaseActionButton
                  className={css.add}
                  alignment="left"
                  icon={<AddIcon size={20} />}
                  title={add.tooltip}
                  disabled={add.disabled}
                  onClick={add.onClick}
                />
              </Tooltip>
            )}
          </ProjectTimeList>
        )}
      </div>
      <footer className={css.foot}>
        {isWide && view}
        {isKnown && <Total minutes={minutes} />}
        {!isWide && actions}
      </footer>
    </section>
  )
}

function Total({ minutes }: { minutes: number }) {
  const t = useT()
  return (
    <strong className={css.total}>
      {t('RELEVANT.PROJECT.TIME.TRACKED', { hours: Math.floor(minutes / 60), minutes: Math.round(minutes % 60) })}
    </strong>
  )
}

/** Shows the day as a list or a timeline, with or without appointments that can be booked. */
function DisplayMode({
  hasAppointments,
  onShowAppointments,
}: {
  hasAppointments: boolean
  onShowAppointments: () => void
}) {
  const t = useT()
  const mode = useSetting(SettingsCatalogue.projectTimeDisplayMode())
  const showsAppointments = useSetting(SettingsCatalogue.showTimeTrackingSuggestions())
  return (
    <>
      <TabRow
        isSmall
        items={modes.map(([id, label]) => ({ id, name: t(label) }))}
        value={mode.value}
        onChange={(id) => void mode.set(id)}
      />
      {hasAppointments && (
        <Tooltip title={t('TIME_TRACKER.SHOW_APPOINTMENT_SUGGESTIONS_TOOLTIP')}>
          <div>
            <LabeledCheckbox
              fitContent
              label={t('TIME_TRACKER.SHOW_APPOINTMENT_SUGGESTIONS')}
              checked={showsAppointments.value}
              onChange={({ target }) => {
                if (target.checked) onShowAppointments()
                void showsAppointments.set(target.checked)
              }}
            />
          </div>
        </Tooltip>
      )}
    </>
  )
}

const modes = [
  ['list', 'PROJECT_TIME.DISPLAY_MODE.LIST'],
  ['timeline', 'PROJECT_TIME.DISPLAY_MODE.TIMELINE'],
] as const
