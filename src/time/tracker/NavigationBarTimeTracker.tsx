import { useIsScreenFrom } from '../../lib/dom.ts'
import { TimeTrackerButton } from './TimeTrackerButton.tsx'

/** For the header of every page; where it has little room, an icon leads to the page of times. */
export const NavigationBarTimeTracker = () => useIsScreenFrom('xl') && <TimeTrackerButton entryPoint="NavigationBar" />
