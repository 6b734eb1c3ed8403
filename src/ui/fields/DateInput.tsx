import type { DateTime } from 'luxon'
import { parseDateString } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { CalendarIcon } from '../look/icons.tsx'
import { Loadable, screenImport } from '../waiting/lazy.tsx'
import type { MaskedInputProps } from './MaskedInput.tsx'
import { MaskedPicker } from './MaskedPicker.tsx'
import { dateMask, pastDateMask } from './sectionMask.ts'

/** Comes soon after the first form, so that it is there without a network too. */
const Calendar = screenImport(() => import('./InlineCalendar.tsx'), 'InlineCalendar')
const InlineCalendar = Loadable(Calendar)

interface Props extends MaskedInputProps {
  /** Hears the days chosen in the calendar, after `onChange`. */
  onDateSelect?: (date: DateTime) => void
  /** A date such as a birthday: a year of two digits is one that has been. */
  isPast?: boolean
}

/** A date as "dd.MM.yyyy", typed or chosen from a calendar. */
export function DateInput({ onDateSelect, isPast, ...field }: Props) {
  const t = useT()
  return (
    <MaskedPicker
      {...field}
      mask={isPast ? pastDateMask : dateMask}
      icon={<CalendarIcon size={20} />}
      iconLabel={t('COMMON.DATE')}
      preload={Calendar.preload}
      panel={(close, hasFocus) => (
        <InlineCalendar
          autoFocus={hasFocus}
          value={parseDateString(field.value) || null}
          onChange={(date) => {
            field.onChange?.({ target: { value: date.toFormat('dd.MM.yyyy') } })
            onDateSelect?.(date)
            close()
          }}
        />
      )}
    />
  )
}
