import { ComingPart } from '../waiting/Coming.tsx'
import { Loadable, screenImport } from '../waiting/lazy.tsx'
import { DayLists } from './DayLists.tsx'
import type { SchedulerEvent, SchedulerProps, ShownProps } from './types.ts'
import { useMoves } from './useMoves.ts'

const HourGrid = Loadable(
  screenImport(() => import('./HourGrid.tsx'), 'HourGrid'),
  <ComingPart />,
)

/** A calendar in which the user can move, resize and draw events. */
export function Scheduler<E extends SchedulerEvent>({ events, onMove, ...others }: SchedulerProps<E>) {
  const { shown, move } = useMoves(events, onMove)
  const props = { ...others, events: shown, onMove: move }
  const { arrangement } = props
  if (arrangement !== 'day' && arrangement !== 'dayByColumns') return <DayLists {...props} arrangement={arrangement} />
  const day = { ...props, arrangement } as unknown as ShownProps<SchedulerEvent, typeof arrangement>
  // The kit keeps some options of the previous arrangement, so a new one needs a new instance.
  return <HourGrid key={arrangement} {...day} />
}
