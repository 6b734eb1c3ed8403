import { TimeTrackerButton } from './TimeTrackerButton.tsx'

/** For the header of every page. */
export const NavigationBarTimeTracker = () => <TimeTrackerButton entryPoint="NavigationBar" />
