import { DateTime } from 'luxon'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { TimerIcon } from '../look/icons.tsx'
import { Loadable, screenImport } from '../waiting/lazy.tsx'
import type { MaskedInputProps } from './MaskedInput.tsx'
import { MaskedPicker } from './MaskedPicker.tsx'
import { timeMask } from './sectionMask.ts'

/** Comes soon after the first form, so that it is there without a network too. */
const Wheels = screenImport(() => import('./TimeWheels.tsx'), 'TimeWheels')
const TimeWheels = Loadable(Wheels)

interface Props extends MaskedInputProps {
  /** Hears the times chosen on the wheels, after `onChange`. */
  onTimeSelect?: (time: DateTime) => void
}

/** A time as "HH:mm"; on a phone it is chosen only. */
export function TimeInput({ onTimeSelect, ...field }: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('md')
  return (
    <MaskedPicker
      {...field}
      readOnly={isPhone || field.readOnly}
      mask={timeMask}
      icon={<TimerIcon size={20} />}
      iconLabel={t('COMMON.TIME')}
      preload={Wheels.preload}
      panel={(_close, hasFocus) => (
        <TimeWheels
          autoFocus={hasFocus}
          // In UTC, where no clock change hides an hour of today.
          value={field.value ? DateTime.fromFormat(field.value, 'HH:mm', { zone: 'utc' }) : null}
          onChange={(time) => {
            field.onChange?.({ target: { value: time.toFormat('HH:mm') } })
            onTimeSelect?.(time)
          }}
        />
      )}
    />
  )
}
