/*
 * Lets the user step through months or business years or pick one in a calendar. The value belongs
 * to the caller; only the state of the menu is kept here. The arrows and the calendar both go
 * through `show`, which turns a date into the start of a period within the limits before it calls
 * `onChange`.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { DateTime } from 'luxon'
import { useState } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { CalendarIcon } from '../../ui/look/icons.tsx'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'
import css from './StatisticPeriodPicker.module.css'

const InlineCalendar = Loadable(lazyImport(() => import('../../ui/fields/InlineCalendar.tsx'), 'InlineCalendar'))

interface Props {
  unit: 'month' | 'year'
  /** The first day of the shown period. A business year can begin in any month. */
  value: DateTime
  /**
   * The limits need not be the first of a month, because `show` rounds them down.
   */
  min: DateTime
  max: DateTime
  label?: TextKey
  onChange: (start: DateTime) => void
}

const units = {
  month: { label: 'COMMON.MONTH', format: 'MMM yyyy', views: ['year', 'month'] },
  year: { label: 'COMMON.YEAR', format: 'yyyy', views: ['year'] },
} as const

/** Shows a month or year, with buttons for the previous and next one and a menu for all others. */
export function StatisticPeriodPicker({ unit, value, min, max, label = units[unit].label, onChange }: Props) {
  const t = useT()
  // State instead of a ref, so that the popover renders again once the button exists.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  const { format, views } = units[unit]
  const show = (date: DateTime) => {
    // A year keeps the month and day of `value`, because the calendar knows nothing of business
    // years: from 1 April 2025, picking 2023 gives 1 April 2023.
    const start = unit === 'month' ? date.startOf('month') : value.set({ year: date.year })
    // With a `min` of 15 June 2023, the month of June must stay reachable, so the limit is 1 June.
    onChange(DateTime.max(min.startOf('month'), DateTime.min(max.startOf('month'), start)))
  }
  // The arrows compare whole units. A `value` of 1 June and a `min` of 15 June are the same month,
  // so there is no step back.
  return (
    <>
      <PickerTargetButton
        ref={setAnchor}
        className={css.stepper}
        label={t(label)}
        value={formatDateTime(value, format)}
        onClick={() => setIsOpen(true)}
      >
        <CalendarIcon size={20} className={css.icon} aria-hidden />
        <IconButtonWithTooltip
          size="small"
          icon={<ChevronLeft size={16} />}
          tooltip={t('COMMON.PREVIOUS')}
          disabled={value.startOf(unit) <= min.startOf(unit)}
          onClick={() => show(value.minus({ [unit]: 1 }))}
        />
        <IconButtonWithTooltip
          size="small"
          icon={<ChevronRight size={16} />}
          tooltip={t('COMMON.NEXT')}
          disabled={value.startOf(unit) >= max.startOf(unit)}
          onClick={() => show(value.plus({ [unit]: 1 }))}
        />
      </PickerTargetButton>
      <Popover
        open={isOpen}
        anchorEl={anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        onClose={() => setIsOpen(false)}
      >
        <InlineCalendar
          sx={{ height: 'auto' }}
          views={views}
          openTo={unit}
          value={value}
          minDate={min}
          maxDate={max}
          onChange={show}
        />
      </Popover>
    </>
  )
}
