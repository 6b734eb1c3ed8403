import { TimeTrackerButton } from './TimeTrackerButton.tsx'

export const NavigationBarTimeTracker = () => <TimeTrackerButton entryPoint="NavigationBar" />
