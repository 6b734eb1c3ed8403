import { Loadable, screenImport } from '../waiting/lazy.tsx'
import { DayLists } from './DayLists.tsx'
import type { SchedulerEvent, SchedulerProps } from './types.ts'

const HourGrid = Loadable(screenImport(() => import('./HourGrid.tsx'), 'HourGrid'))

/** Events on days, to be moved, made longer and drawn. */
export function Scheduler<E extends SchedulerEvent>(props: SchedulerProps<E>) {
  const { arrangement } = props
  if (arrangement !== 'day' && arrangement !== 'dayByColumns') return <DayLists {...props} arrangement={arrangement} />
  const day = { ...props, arrangement } as unknown as SchedulerProps<SchedulerEvent, typeof arrangement>
  // The kit would keep what it was told for the arrangement before.
  return <HourGrid key={arrangement} {...day} />
}
