import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import { PageBackButton } from '../../ui/PageBackButton.tsx'
import text from '../../ui/text.module.css'
import { WorkingTimePanel } from '../tracker/WorkingTimePanel.tsx'
import css from './TimeTrackingPage.module.css'

/** Where people stamp their working time. */
export function TimeTrackingPage() {
  const t = useT()
  useDocumentTitle(t('NAVIGATION.TIMETRACKING'))
  return (
    <div className={css.page}>
      <header className={css.head}>
        <PageBackButton href="/more" />
        <h1 className={text.heading3}>{t('TIME_TRACKER.WORKING_TIME')}</h1>
      </header>
      <WorkingTime />
    </div>
  )
}

const WorkingTime = () => (
  <div className={css.body}>
    <div className={css.work}>
      <WorkingTimePanel />
    </div>
  </div>
)
