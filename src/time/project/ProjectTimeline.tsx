import { DateTime } from 'luxon'
import { useCallback, useMemo } from 'react'
import { useWorkDayHours } from '../../core/settings/workDayHours.ts'
import { t } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { AddIcon, CloseIcon } from '../../ui/look/icons.tsx'
import { Scheduler } from '../../ui/scheduler/Scheduler.tsx'
import type { SchedulerEvent } from '../../ui/scheduler/types.ts'
import { formatMinutes } from '../hours.ts'
import type { DayItem } from './dayItems.ts'
import css from './ProjectTimeline.module.css'

interface Props {
  day: string
  items: readonly DayItem[]
  onOpen: (item: DayItem) => void
  onHide: (appointmentId: number) => void
  /**
   * Called when the user has dragged over a time range to book it; undefined if they may not book. `isAmount` is set
   * for ranges without a time of day.
   */
  onDraw?: (start: DateTime, end: DateTime, isAmount: boolean) => void
}

/** The entries of a day on a time scale. */
export function ProjectTimeline({ day, items, onOpen, onHide, onDraw }: Props) {
  const { workDayStart, workDayEnd } = useWorkDayHours()
  const from = DateTime.fromISO(day)
  const events = useMemo(() => items.map(eventOf), [items])
  const renderButton = useCallback(
    ({ appointment }: DayItem) =>
      appointment && (
        <IconButtonWithTooltip
          quiet
          size="small"
          className={css.hide}
          icon={<CloseIcon size={16} />}
          tooltip={t('TIME_TRACKER.HIDE_APPOINTMENT_SUGGESTIONS')}
          onClick={() => onHide(appointment.id)}
        />
      ),
    [onHide],
  )
  return (
    <div className={css.timeline}>
      <Scheduler
        arrangement="day"
        from={from}
        to={from.plus({ days: 1 })}
        hidesWeekend={false}
        freeDays={nothing}
        workDay={{ start: workDayStart, end: workDayEnd }}
        events={events}
        renderEvent={renderTile}
        renderButton={renderButton}
        people={nothing}
        renderPerson={() => null}
        onMove={() => Promise.resolve(false)}
        onOpen={onOpen}
        onOpenMore={() => {}}
        onHover={() => {}}
        drawnTitle={t('COMMON.PROJECTTIME')}
        onDraw={onDraw && (({ start, end, isOnDays }) => onDraw(start, end, isOnDays))}
      />
    </div>
  )
}

const nothing: never[] = []

const eventOf = (item: DayItem): DayItem & SchedulerEvent => ({
  ...item,
  isWholeDay: item.isAmount,
  personId: '',
  isMovable: false,
})

const renderTile = (item: DayItem) => <ProjectTimeTile item={item} />

/** The minutes for which one line of the usual size is too high. */
const LOW = 25

/** The comment is the title. Without a comment, the first record that the hours are booked on is. */
function ProjectTimeTile({ item: { appointment, isAmount, title, lines, minutes } }: { item: DayItem }) {
  const texts = lines.map(({ label, text }) => `${t(label)}: ${text}`)
  const [first, ...others] = title ? [title, ...texts] : texts
  const duration = `${formatMinutes(minutes)} h`
  return (
    <Tooltip
      title={<span className={css.whole}>{[[first, duration].filter(Boolean).join(' · '), ...others].join('\n')}</span>}
    >
      <span
        className={css.tile}
        data-proposed={appointment ? '' : undefined}
        data-low={(!isAmount && minutes < LOW) || undefined}
      >
        {appointment && <AddIcon size={16} className={css.plus} />}
        <span className={css.first}>
          <strong>{first}</strong>
          <span>{duration}</span>
        </span>
        {!isAmount && others.map((line) => <small key={line}>{line}</small>)}
      </span>
    </Tooltip>
  )
}
