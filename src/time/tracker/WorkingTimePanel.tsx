import { TriangleAlert } from 'lucide-react'
import { DateTime } from 'luxon'
import { useEffect, useEffectEvent, useRef } from 'react'
import { useUser } from '../../core/user.tsx'
import { formatDateTime } from '../../i18n/dates.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import text from '../../ui/look/text.module.css'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { NotLoaded } from '../../ui/waiting/FailedAlert.tsx'
import { useTimeCard } from '../card/timeCard.ts'
import { formatMinutes } from '../hours.ts'
import panel from '../panel.module.css'
import { isPresentTooLong, minutesOfDay, type TimeTrackerResult } from './presence.ts'
import { tooLongWarning, trackerLabel } from './trackerLabel.ts'
import { useStampButtons } from './useStampButtons.tsx'
import { useTimeTracker } from './useTimeTracker.ts'
import css from './WorkingTimePanel.module.css'

/** The user's working time today, with buttons to stamp. */
export function WorkingTimePanel() {
  const t = useT()
  const today = useToday()
  const tracker = useTimeTracker('')
  const buttons = useStampButtons(tracker)
  const earliestStart = useEarliestStart()
  const { result, tryAgain } = tracker
  const [main, ...others] = buttons
  const { present, paused, worked } = useFigures(result)
  return (
    <section className={`${panel.panel} ${css.panel}`} aria-label={t('TIME_TRACKER.WORKING_TIME')}>
      <div className={css.ribbon}>
        <div className={css.state}>
          {result && isPresentTooLong(result) ? (
            <span className={`${css.warning} ${text.error}`}>
              <TriangleAlert size={16} aria-hidden />
              {tooLongWarning()}
            </span>
          ) : (
            <span className={css.today}>
              {t('COMMON.TODAY')}, {formatDateTime(today, 'DATE_SIMPLE_4YEAR')}
            </span>
          )}
          <strong>
            {result ? (
              trackerLabel(result)
            ) : tryAgain ? (
              <NotLoaded onTryAgain={tryAgain} />
            ) : (
              <ComingValue width="12rem" />
            )}
          </strong>
        </div>
        <dl className={css.figures}>
          <Figure label="TIME_TRACKER.PRESENCE" tooltip="TIME_TRACKER.PRESENCE_TOOLTIP" minutes={present} />
          <Figure label="TIME_TRACKER.BREAK_TIME" tooltip="TIME_TRACKER.BREAK_TIME_TOOLTIP" minutes={paused} />
          <Figure label="TIME_TRACKER.WORKING_TIME" tooltip="TIME_TRACKER.WORKING_TIME_TOOLTIP" minutes={worked} />
        </dl>
        <div className={css.stamps}>
          {others.map(({ stamp, ...other }) => (
            <BaseActionButton key={stamp} {...other} />
          ))}
          {main && (
            <button type="button" className={button.primary} disabled={main.disabled} onClick={main.onClick}>
              {main.icon}
              {main.title}
            </button>
          )}
        </div>
      </div>
      {result?.state === 'initial' && earliestStart && (
        <p className={css.note}>{t('TIME_TRACKER.EARLIEST_START', { time: earliestStart.toFormat('HH:mm') })}</p>
      )}
    </section>
  )
}

/** The hours of today. After the last check-out only the time card has them. */
function useFigures(result: TimeTrackerResult | null | undefined) {
  const today = useToday()
  const { days, pending, refetch } = useTimeCard(useUser()?.benutzerCode ?? 0, DateTime.fromISO(today))
  const day = days.find(({ id }) => id === today)
  // The company can deduct a break after some hours.
  const halfHours = result ? Math.floor((result.totalPresent ?? 0) / 30) : undefined
  const last = useRef(halfHours)
  const followDay = useEffectEvent(() => void refetch())
  useEffect(() => {
    if (last.current !== undefined && halfHours !== last.current) followDay()
    last.current = halfHours
  }, [halfHours])
  if (!result || (!day && pending)) return {}
  if (result.state !== 'stopped') return minutesOfDay(result, day ?? { presences: [], pause: 0 })
  return { present: day?.gross ?? null, paused: day?.pause ?? null, worked: day?.paid ?? null }
}

interface FigureProps {
  label: TextKey
  tooltip: TextKey
  /** Undefined until it is loaded, null if it is unknown. */
  minutes: number | null | undefined
}

function Figure({ label, tooltip, minutes }: FigureProps) {
  const t = useT()
  return (
    <Tooltip title={t(tooltip)}>
      {/* Focusable, so that keyboard users can read the tooltip. */}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: as above */}
      <div tabIndex={0}>
        <dt>{t(label)}</dt>
        <dd>{minutes === undefined ? <ComingValue /> : minutes === null ? '-' : `${formatMinutes(minutes)} h`}</dd>
      </div>
    </Tooltip>
  )
}

/** The user's earliest allowed start of work; undefined if there is none or it has passed. */
function useEarliestStart() {
  const minutes = useUser()?.kommtGehtMinimaleStartZeit
  if (!minutes) return undefined
  const earliest = DateTime.now()
    .startOf('day')
    .set({ hour: Math.floor(minutes / 60), minute: minutes % 60 })
  return earliest >= DateTime.now() ? earliest : undefined
}
