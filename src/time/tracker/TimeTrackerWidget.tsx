import { TimeTrackerButton } from './TimeTrackerButton.tsx'
import css from './TimeTrackerWidget.module.css'

/** The time tracker on the home page of phones, where pages have no header. */
export const TimeTrackerWidget = () => (
  <div className={css.widget}>
    <TimeTrackerButton entryPoint="HomeWidget" />
  </div>
)
