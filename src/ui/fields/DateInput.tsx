import { parseDateString } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { CalendarIcon } from '../look/icons.tsx'
import { Loadable, screenImport } from '../waiting/lazy.tsx'
import { dateSections } from './dateSections.ts'
import type { SectionInputProps } from './SectionInput.tsx'
import { SectionPicker } from './SectionPicker.tsx'
import type { SectionFormat } from './sectionFormat.ts'

/** Loaded in the background after the first form, so that it also works offline. */
const Calendar = screenImport(() => import('./InlineCalendar.tsx'), 'InlineCalendar')
const InlineCalendar = Loadable(Calendar)

interface Props extends SectionInputProps {
  /** Decides which year a partly typed date gets. */
  format?: SectionFormat
}

/** A date as "dd.MM.yyyy", which the user types or chooses in a calendar. */
export function DateInput({ format = dateSections, ...field }: Props) {
  const t = useT()
  return (
    <SectionPicker
      {...field}
      format={format}
      icon={<CalendarIcon size={20} />}
      iconLabel={t('COMMON.DATE')}
      preload={Calendar.preload}
      panel={({ value, choose, close, hasFocus }) => (
        <InlineCalendar
          autoFocus={hasFocus}
          value={parseDateString(value) || null}
          onChange={(date) => {
            choose(date.toFormat('dd.MM.yyyy'))
            close()
          }}
        />
      )}
    />
  )
}
