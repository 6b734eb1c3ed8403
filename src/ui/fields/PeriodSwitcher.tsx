import { ChevronLeft, ChevronRight } from 'lucide-react'
import { DateTime } from 'luxon'
import { useState } from 'react'
import { type TextKey, useLanguage, useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { GrowingPopover } from '../layers/Popover.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'
import { Loadable, lazyImport } from '../waiting/lazy.tsx'
import css from './PeriodSwitcher.module.css'

const InlineCalendar = Loadable(lazyImport(() => import('./InlineCalendar.tsx'), 'InlineCalendar'))

type TimeUnit = 'day' | 'week' | 'month' | 'year'

interface Props {
  /** Any moment in the shown period. */
  initialTime: DateTime
  timeUnit?: TimeUnit
  /** Receives the start and the end of the new period, and the day if the user chose one. */
  onChange: (start: DateTime, end: DateTime, day?: DateTime) => void
  /**
   * Shows only a part, for pages with the title and the buttons in different places. "steps" are the arrows and
   * "today".
   */
  only?: 'arrows' | 'steps' | 'title'
  /** `initialTime` is a chosen day. "Today" is then also enabled on the other days of the current period. */
  hasDay?: boolean
  /** The period can be wider than the screen. "Today" is then always enabled, because it also scrolls. */
  isScrolled?: boolean
  className?: string
}

/** Shows a period, with buttons for the previous, next, current and any other period. */
export function PeriodSwitcher({
  initialTime,
  timeUnit = 'day',
  onChange,
  only,
  hasDay,
  isScrolled,
  className = '',
}: Props) {
  const t = useT()
  const locale = useLanguage()
  const today = DateTime.fromISO(useToday())
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const show = (moment: DateTime, day?: DateTime) => onChange(moment.startOf(timeUnit), moment.endOf(timeUnit), day)
  const toToday = (
    <Tooltip title={t(toCurrent[timeUnit])}>
      <BaseActionButton
        title={t('COMMON.TODAY')}
        disabled={!isScrolled && today.hasSame(initialTime, hasDay ? 'day' : timeUnit)}
        onClick={() => show(today, today)}
      />
    </Tooltip>
  )
  return (
    <div className={`${css.switcher} ${className}`}>
      {!only && toToday}
      {only !== 'title' && (
        <>
          <IconButtonWithTooltip
            quiet={only === 'arrows'}
            icon={<ChevronLeft size={20} />}
            tooltip={t('COMMON.PREVIOUS')}
            onClick={() => show(initialTime.minus({ [timeUnit]: 1 }))}
          />
          {only === 'steps' && toToday}
          <IconButtonWithTooltip
            quiet={only === 'arrows'}
            icon={<ChevronRight size={20} />}
            tooltip={t('COMMON.NEXT')}
            onClick={() => show(initialTime.plus({ [timeUnit]: 1 }))}
          />
        </>
      )}
      {(!only || only === 'title') && (
        <button
          type="button"
          className={css.title}
          aria-haspopup="dialog"
          onClick={(event) => setAnchor(event.currentTarget)}
        >
          {periodTitle(initialTime.setLocale(locale), timeUnit, t('COMMON.CALENDAR_WEEK_SHORT'))}
        </button>
      )}
      <GrowingPopover
        open={!!anchor}
        anchorEl={anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        onClose={() => setAnchor(null)}
      >
        <InlineCalendar
          autoFocus
          value={initialTime}
          onChange={(day) => {
            setAnchor(null)
            show(day, day)
          }}
        />
      </GrowingPopover>
    </div>
  )
}

const toCurrent: Record<TimeUnit, TextKey> = {
  day: 'COMMON.SWITCH_TO_CURRENT_DAY',
  week: 'COMMON.SWITCH_TO_CURRENT_WEEK',
  month: 'COMMON.SWITCH_TO_CURRENT_MONTH',
  year: 'COMMON.SWITCH_TO_CURRENT_YEAR',
}

/** For example "KW 53 | 28. Dez. 26 - 3. Jan. 27". The first date omits the parts that both dates share. */
export function periodTitle(moment: DateTime, unit: TimeUnit, week: string) {
  if (unit === 'day') return moment.toLocaleString(DateTime.DATE_FULL)
  if (unit === 'month') return moment.toFormat('MMM yyyy')
  if (unit === 'year') return moment.toFormat('yyyy')
  const [first, last] = [moment.startOf('week'), moment.endOf('week')]
  const pattern = ['d.', !first.hasSame(last, 'month') && 'MMM', !first.hasSame(last, 'year') && 'yy']
  return `${week} ${moment.weekNumber} | ${first.toFormat(pattern.filter(Boolean).join(' '))} - ${last.toFormat('d. MMM yy')}`
}
