import { TimeTrackerButton } from './TimeTrackerButton.tsx'
import css from './TimeTrackerWidget.module.css'

/** For the home page of phones, whose pages have no header. */
export const TimeTrackerWidget = () => (
  <div className={css.widget}>
    <TimeTrackerButton entryPoint="HomeWidget" />
  </div>
)
