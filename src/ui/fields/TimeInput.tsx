import { readTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { TimerIcon } from '../look/icons.tsx'
import { Loadable, screenImport } from '../waiting/lazy.tsx'
import type { SectionInputProps } from './SectionInput.tsx'
import { SectionPicker } from './SectionPicker.tsx'
import { proposedTimeSections, timeSections } from './timeSections.ts'

/** Loaded in the background after the first form, so that it also works offline. */
const Wheels = screenImport(() => import('./TimeWheels.tsx'), 'TimeWheels')
const TimeWheels = Loadable(Wheels)

interface Props extends SectionInputProps {
  /** The program has proposed the value. A typed hour also replaces its minutes. */
  isProposed?: boolean
}

/** A time as "HH:mm". On phones it can only be chosen, not typed. */
export function TimeInput({ isProposed, ...field }: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('md')
  return (
    <SectionPicker
      {...field}
      readOnly={isPhone || field.readOnly}
      format={isProposed ? proposedTimeSections : timeSections}
      icon={<TimerIcon size={20} />}
      iconLabel={t('COMMON.TIME')}
      preload={Wheels.preload}
      panel={({ value, choose, hasFocus }) => (
        <TimeWheels
          autoFocus={hasFocus}
          value={value ? readTime(value) : null}
          onChange={(time) => choose(time.toFormat('HH:mm'))}
        />
      )}
    />
  )
}
