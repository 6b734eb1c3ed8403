import { Loadable, screenImport } from '../waiting/lazy.tsx'
import { DayLists } from './DayLists.tsx'
import type { SchedulerEvent, SchedulerProps } from './types.ts'

const HourGrid = Loadable(screenImport(() => import('./HourGrid.tsx'), 'HourGrid'))

/** A calendar in which the user can move, resize and draw events. */
export function Scheduler<E extends SchedulerEvent>(props: SchedulerProps<E>) {
  const { arrangement } = props
  if (arrangement !== 'day' && arrangement !== 'dayByColumns') return <DayLists {...props} arrangement={arrangement} />
  const day = { ...props, arrangement } as unknown as SchedulerProps<SchedulerEvent, typeof arrangement>
  // The kit keeps some options of the previous arrangement, so a new one needs a new instance.
  return <HourGrid key={arrangement} {...day} />
}
